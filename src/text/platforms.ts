export type PlatformKey = 'netflix' | 'prime' | 'disney' | 'apple' | 'max' | 'paramount' | 'canal';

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
