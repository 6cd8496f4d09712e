import { Failure } from '#platform/contract.ts';
import { isObject, objectsOf, type Row, nonEmptyText as textOf } from '#text/row_values.ts';
import { fromUtcDay } from './days.ts';

/**
 * Readers for JSON from outside. Each returns null for a value that is missing or of no use, and an
 * empty string counts as missing.
 */
export { isObject, objectsOf, type Row, textOf };

/** Anything else than an object gives an empty one. */
export const rowOf = (value: unknown): Row => (isObject(value) ? value : {});

/** Leaves out the rows that `read` rejects. */
export const readRows = <Item>(rows: unknown, read: (row: Row) => Item | null): Item[] =>
  objectsOf(rows).flatMap((row) => read(row) ?? []);

/** Like `readRows`, but a response without a list is a failure and not an empty list. */
export function requireRows<Item>(rows: unknown, read: (row: Row) => Item | null) {
  if (!Array.isArray(rows)) throw new Failure('format');
  return readRows(rows, read);
}

export const textsOf = (value: unknown) =>
  Array.isArray(value) ? value.flatMap((entry) => textOf(entry) ?? []) : [];

/** Accepts a number, or a string that contains only a number. */
export function realOf(value: unknown) {
  const number = typeof value === 'number' ? value : Number(textOf(value)?.trim() || Number.NaN);
  return Number.isFinite(number) ? number : null;
}

/**
 * Like `realOf` for whole numbers. Cuts off the fraction of a number, but does not accept one in a string.
 */
export function wholeNumberOf(value: unknown) {
  const number =
    typeof value === 'number' || /^\s*[+-]?\d+\s*$/.test(textOf(value) ?? '')
      ? Math.trunc(Number(value))
      : Number.NaN;
  return Number.isSafeInteger(number) ? number : null;
}

export function positiveIntOf(value: unknown) {
  const number = wholeNumberOf(value);
  return number !== null && number > 0 ? number : null;
}

/** Reads the year of 2019, "2019" or "2019-05-02". */
export function yearOf(value: unknown) {
  const digits = /^(\d{4})(?:$|-)/.exec(textOf(value)?.trim() ?? '')?.[1];
  return digits ? Number(digits) : null;
}

/** Reads a calendar day, which may come with an hour that means nothing, as its local midnight. */
export function dayOf(value: unknown) {
  const time = typeof value === 'string' ? Date.parse(value) : Number.NaN;
  return Number.isNaN(time) ? null : fromUtcDay(time);
}

/** Milliseconds since 1970. A date without a time is a calendar day, so it starts at local midnight. */
export function timeOf(value: unknown) {
  if (typeof value !== 'string' || !/^\d{4}-\d\d-\d\d/.test(value)) return null;
  const time = Date.parse(value.length === 10 ? `${value}T00:00` : value);
  return Number.isNaN(time) ? null : time;
}
