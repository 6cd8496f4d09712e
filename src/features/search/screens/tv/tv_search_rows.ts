/** The kind of item that has the focus, which decides the key hints. */
export type TvSearchZone =
  'field' | 'keyboard' | 'recent' | 'mood' | 'live' | 'poster' | 'best' | 'actor' | 'programme' | 'ask';
