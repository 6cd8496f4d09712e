/** How a streaming platform is written and coloured. Colours are CSS, sizes logical pixels. */
export interface PlatformStyle {
  key: PlatformKey;
  name: string;
  wordmark: string;
  wordmarkColour: string;
  accentColour: string;
  gradientStart: string;
  gradientEnd: string;
  badgeColour: string;
  glowColour: string;
  tileWordmarkSize: number;
  tileLetterSpacing: number;
  headerWordmarkSize: number;
  headerLetterSpacing: number;
}
export type PlatformKey = 'netflix' | 'prime' | 'disney' | 'apple' | 'max' | 'paramount' | 'canal';

const styles: readonly PlatformStyle[] = [
  {
    key: 'netflix',
    name: 'Netflix',
    wordmark: 'NETFLIX',
    wordmarkColour: '#e50914',
    accentColour: '#ff2a35',
    gradientStart: '#140405',
    gradientEnd: '#5c0a10',
    badgeColour: '#c10812',
    glowColour: '#e5091480',
    tileWordmarkSize: 19,
    tileLetterSpacing: 1.4,
    headerWordmarkSize: 60,
    headerLetterSpacing: 2,
  },
  {
    key: 'prime',
    name: 'Prime Video',
    wordmark: 'prime video',
    wordmarkColour: '#ffffff',
    accentColour: '#38b6ea',
    gradientStart: '#04192a',
    gradientEnd: '#0f79af',
    badgeColour: '#0f79af',
    glowColour: '#00a8e173',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    headerWordmarkSize: 52,
    headerLetterSpacing: -1.6,
  },
  {
    key: 'disney',
    name: 'Disney+',
    wordmark: 'Disney+',
    wordmarkColour: '#ffffff',
    accentColour: '#7c9bff',
    gradientStart: '#060e36',
    gradientEnd: '#1b45d6',
    badgeColour: '#1b45d6',
    glowColour: '#2850e68c',
    tileWordmarkSize: 19,
    tileLetterSpacing: -0.3,
    headerWordmarkSize: 56,
    headerLetterSpacing: -1.6,
  },
  {
    key: 'apple',
    name: 'Apple TV+',
    wordmark: 'Apple TV+',
    wordmarkColour: '#f5f5f7',
    accentColour: '#f5f5f7',
    gradientStart: '#0f0f11',
    gradientEnd: '#44444c',
    badgeColour: '#3a3a40',
    glowColour: '#d2d2e142',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    headerWordmarkSize: 52,
    headerLetterSpacing: -1.6,
  },
  {
    key: 'max',
    name: 'HBO Max',
    wordmark: 'HBO Max',
    wordmarkColour: '#ffffff',
    accentColour: '#b795ff',
    gradientStart: '#120630',
    gradientEnd: '#5b25ba',
    badgeColour: '#5822b4',
    glowColour: '#783ce685',
    tileWordmarkSize: 19,
    tileLetterSpacing: -0.2,
    headerWordmarkSize: 56,
    headerLetterSpacing: -1.4,
  },
  {
    key: 'paramount',
    name: 'Paramount+',
    wordmark: 'Paramount+',
    wordmarkColour: '#ffffff',
    accentColour: '#5c9dff',
    gradientStart: '#00112e',
    gradientEnd: '#0057d9',
    badgeColour: '#0057d9',
    glowColour: '#0064ff75',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    headerWordmarkSize: 48,
    headerLetterSpacing: -1.4,
  },
  {
    key: 'canal',
    name: 'Canal+',
    wordmark: 'CANAL+',
    wordmarkColour: '#ffffff',
    accentColour: '#ffffff',
    gradientStart: '#000000',
    gradientEnd: '#303036',
    badgeColour: '#26262b',
    glowColour: '#ffffff26',
    tileWordmarkSize: 19,
    tileLetterSpacing: 0.6,
    headerWordmarkSize: 58,
    headerLetterSpacing: 0,
  },
];

/** The platforms there are, in the order in which they are shown. */
export const platformTable: ReadonlyMap<string, PlatformStyle> = new Map(
  styles.map((style) => [style.key, style]),
);

const ALIASES: readonly (readonly [alias: string, platform: PlatformKey])[] = [
  ['netflix', 'netflix'],
  ['disney', 'disney'],
  ['paramount', 'paramount'],
  ['amazon', 'prime'],
  [' prime ', 'prime'],
  [' prime+ ', 'prime'],
  ['apple tv', 'apple'],
  [' apple ', 'apple'],
  [' apple+ ', 'apple'],
  [' appletv ', 'apple'],
  ['hbo', 'max'],
  [' max ', 'max'],
  [' canal ', 'canal'],
  [' canal+ ', 'canal'],
  ['canal plus', 'canal'],
];

/** The platform whose titles a category holds, by its name. */
export function platformOfCategoryName(name: string): PlatformKey | null {
  const words = ` ${name.toLowerCase().replace(/[^a-z0-9+]+/g, ' ')} `;
  return ALIASES.find(([alias]) => words.includes(alias))?.[1] ?? null;
}
