export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/**
 * Whether less than `limitMs` has passed since `time`. A time in the future is no age: the clock was wrong when it was
 * noted, and whoever decides by it asks again.
 */
export function isYoungerThan(limitMs: number, time: number, now = Date.now()) {
  const age = now - time;
  return age >= 0 && age < limitMs;
}

/** How long to wait after so many failures in a row: twice as long each time, from `firstMs` up to `longestMs`. */
export const growingPause = (failures: number, firstMs: number, longestMs: number) =>
  Math.min(firstMs * 2 ** (failures - 1), longestMs);
