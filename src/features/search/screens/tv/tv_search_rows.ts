/** The places of the rows in the page's focus chain. The idle view and the results share the numbers from 1. */
export const INPUT_ROW = 0;
export const IDLE_ROWS = { recents: 1, mood: 2, popular: 3 };
export const RESULT_ROWS = { askCard: 1, best: 2, peopleAndGuide: 3, series: 4, channels: 5, askButton: 6 };

/** The kind of item that has the focus, which decides the key hints. */
export type TvSearchZone =
  'field' | 'keyboard' | 'recent' | 'mood' | 'live' | 'poster' | 'best' | 'actor' | 'programme' | 'ask';
