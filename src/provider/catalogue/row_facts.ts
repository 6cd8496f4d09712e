import { nonEmptyText, type Row, readIntLoose } from '#text/row_values.ts';

export const isObject = (value: unknown): value is Row =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Anything else than an object gives an empty one. */
export const rowOf = (value: unknown): Row => (isObject(value) ? value : {});

/** Returns the objects in a value that should be an array of them. */
export const objectsOf = (value: unknown): Row[] => (Array.isArray(value) ? value.filter(isObject) : []);

/** Returns null when the value is not a valid id. */
export function catalogueIdOfRow(value: unknown) {
  const id = readIntLoose(value);
  return id !== null && id >= 0 ? id : null;
}

/** Converts any primitive to a string, and keeps the empty string. */
export const textOf = (value: unknown) => (value === '' ? '' : nonEmptyText(value));

/** A running time in the provider's own format. Providers write "00:00:00" or "N/A" when they do not know it. */
export function durationOf(value: unknown) {
  const text = nonEmptyText(value);
  return text && /[1-9]/.test(text) ? text : null;
}

/** Accepts a number, or a string that contains only a number. */
export function realOf(value: unknown) {
  const number = typeof value === 'number' ? value : Number(nonEmptyText(value)?.trim() || Number.NaN);
  return Number.isFinite(number) ? number : null;
}

export function wholeNumberOf(value: unknown) {
  const number =
    typeof value === 'number' || /^\s*[+-]?\d+\s*$/.test(nonEmptyText(value) ?? '')
      ? Math.trunc(Number(value))
      : Number.NaN;
  return Number.isSafeInteger(number) ? number : null;
}

/** 0 when nobody rated it. */
export const ratingOf = (row: Row) => realOf(row.rating_5based ?? row.rating) ?? 0;

/** Providers say yes as true, 1, "1" or "True". */
export const isYes = (value: unknown) =>
  value === true || value === 1 || (typeof value === 'string' && /^(1|true)$/i.test(value));

export const firstTextOf = (value: unknown) => (Array.isArray(value) ? nonEmptyText(value[0]) : null);
