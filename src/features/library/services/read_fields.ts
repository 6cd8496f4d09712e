/**
 * Like the readers of `core`, but undefined when missing: these records are sent as they are,
 * and null would be sent too.
 */
export const textOf = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);
export const numberOf = (value: unknown) => (typeof value === 'number' ? value : undefined);
export const integerOf = (value: unknown) => (Number.isInteger(value) ? (value as number) : undefined);
/** Ids and years arrive as text or as numbers. */
export const idOf = (value: unknown) => textOf(value) ?? integerOf(value)?.toString();

/** In milliseconds since 1970. */
export function timeOf(value: unknown) {
  const time = Date.parse(textOf(value) ?? '');
  return Number.isNaN(time) ? undefined : time;
}
