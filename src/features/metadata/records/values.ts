import { fromUtcDay } from '#core/days.ts';
import { nonEmptyText, type Row } from '#text/row_values.ts';

export { isObject, objectsOf, realOf, wholeNumberOf } from '#provider/catalogue/row_facts.ts';
export { nonEmptyText as textOf, type Row };

export const textsOf = (value: unknown) =>
  Array.isArray(value) ? value.flatMap((entry) => nonEmptyText(entry) ?? []) : [];

/** Reads the year of 2019, "2019" or "2019-05-02". */
export function yearOf(value: unknown) {
  const digits = /^(\d{4})(?:$|-)/.exec(nonEmptyText(value)?.trim() ?? '')?.[1];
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
