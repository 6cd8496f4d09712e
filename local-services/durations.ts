export { isYoungerThan } from '#text/pauses.ts';

export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** How long to wait after so many failures in a row: twice as long each time, from `firstMs` up to `longestMs`. */
export const growingPause = (failures: number, firstMs: number, longestMs: number) =>
  Math.min(firstMs * 2 ** (failures - 1), longestMs);
