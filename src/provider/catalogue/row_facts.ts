import { type Row, realOf, textOf } from '#core/read_values.ts';
import { readIntLoose, saysNothing } from '#text/row_values.ts';

/** Returns null when the value is not a valid id. */
export function catalogueIdOfRow(value: unknown) {
  const id = readIntLoose(value);
  return id !== null && id >= 0 ? id : null;
}

/**
 * A running time in the provider's own format. Providers write "00:00:00" or "N/A" when they do not know it.
 */
export function durationOf(value: unknown) {
  const text = textOf(value);
  return text && /[1-9]/.test(text) ? text : null;
}

/** 0 when nobody rated it. */
export const ratingOf = (row: Row) => realOf(row.rating_5based ?? row.rating) ?? 0;

/** Providers say yes as true, 1, "1" or "True". */
export const isYes = (value: unknown) =>
  value === true || value === 1 || (typeof value === 'string' && /^(1|true)$/i.test(value));

/** A plot, a genre, a person. */
export function describedOf(value: unknown) {
  const text = textOf(value)?.trim();
  return text && !saysNothing(text) ? text : null;
}

export const firstTextOf = (value: unknown) => (Array.isArray(value) ? textOf(value[0]) : null);
