/*
 * Holds the fixed look of each streaming platform: its names, colours and text measures.
 * Components look a platform up by its key and read the fields they need, as `PlatformBadge` does
 * with the badge colour and the name. The table holds plain values and no logic, so a change here
 * reaches every place that reads the entry.
 */
import type { PlatformKey } from '#text/platforms.ts';

export interface PlatformStyle {
  /**
   * The name as running text. It may differ from the wordmark, as with "Netflix" and "NETFLIX".
   */
  readonly displayName: string;
  /** The text that is drawn as the platform's logo. */
  readonly wordmark: string;
  readonly wordmarkColour: string;
  readonly accent: string;
  /** The two ends of a card's gradient. */
  readonly background: string;
  readonly gradient: string;
  /**
   * `PlatformBadge` lays this behind `displayName`, so the two have to contrast. It equals
   * `gradient` for some platforms and differs for others, such as Netflix.
   */
  readonly badge: string;
  /**
   * Written with eight digits, of which the last two are the opacity: the 80 in `#e5091480` is 128
   * of 255, about half.
   */
  readonly glow: string;
  readonly tileWordmarkSize: number;
  /**
   * Negative values draw the letters closer together, and 0 keeps the font's own spacing.
   */
  readonly tileLetterSpacing: number;
  readonly hubWordmarkSize: number;
  readonly hubLetterSpacing: number;
}

/**
 * The `Record` type demands an entry for every `PlatformKey`, so a new key does not pass the type
 * check until its style is added here.
 */
export const platformStyles: Readonly<Record<PlatformKey, PlatformStyle>> = {
  netflix: {
    displayName: 'Netflix',
    wordmark: 'NETFLIX',
    wordmarkColour: '#e50914',
    accent: '#ff2a35',
    background: '#140405',
    gradient: '#5c0a10',
    badge: '#c10812',
    glow: '#e5091480',
    tileWordmarkSize: 19,
    tileLetterSpacing: 1.4,
    hubWordmarkSize: 60,
    hubLetterSpacing: 2,
  },
  prime: {
    displayName: 'Prime Video',
    wordmark: 'prime video',
    wordmarkColour: '#ffffff',
    accent: '#38b6ea',
    background: '#04192a',
    gradient: '#0f79af',
    badge: '#0f79af',
    glow: '#00a8e173',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    hubWordmarkSize: 52,
    hubLetterSpacing: -1.6,
  },
  disney: {
    displayName: 'Disney+',
    wordmark: 'Disney+',
    wordmarkColour: '#ffffff',
    accent: '#7c9bff',
    background: '#060e36',
    gradient: '#1b45d6',
    badge: '#1b45d6',
    glow: '#2850e68c',
    tileWordmarkSize: 19,
    tileLetterSpacing: -0.3,
    hubWordmarkSize: 56,
    hubLetterSpacing: -1.6,
  },
  apple: {
    displayName: 'Apple TV+',
    wordmark: 'Apple TV+',
    wordmarkColour: '#f5f5f7',
    accent: '#f5f5f7',
    background: '#0f0f11',
    gradient: '#44444c',
    badge: '#3a3a40',
    glow: '#d2d2e142',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    hubWordmarkSize: 52,
    hubLetterSpacing: -1.6,
  },
  max: {
    displayName: 'HBO Max',
    wordmark: 'HBO Max',
    wordmarkColour: '#ffffff',
    accent: '#b795ff',
    background: '#120630',
    gradient: '#5b25ba',
    badge: '#5822b4',
    glow: '#783ce685',
    tileWordmarkSize: 19,
    tileLetterSpacing: -0.2,
    hubWordmarkSize: 56,
    hubLetterSpacing: -1.4,
  },
  paramount: {
    displayName: 'Paramount+',
    wordmark: 'Paramount+',
    wordmarkColour: '#ffffff',
    accent: '#5c9dff',
    background: '#00112e',
    gradient: '#0057d9',
    badge: '#0057d9',
    glow: '#0064ff75',
    tileWordmarkSize: 18,
    tileLetterSpacing: -0.3,
    hubWordmarkSize: 48,
    hubLetterSpacing: -1.4,
  },
  canal: {
    displayName: 'Canal+',
    wordmark: 'CANAL+',
    wordmarkColour: '#ffffff',
    accent: '#ffffff',
    background: '#000000',
    gradient: '#303036',
    badge: '#26262b',
    glow: '#ffffff26',
    tileWordmarkSize: 19,
    tileLetterSpacing: 0.6,
    hubWordmarkSize: 58,
    hubLetterSpacing: 0,
  },
};
