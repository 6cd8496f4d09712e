/** Readers for request data. Each returns undefined or an empty value when the type is wrong. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);
export const trimmedTextOf = (value: unknown) => textOf(value)?.trim() || undefined;
export const numberOf = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined;
export const integerOf = (value: unknown) => (Number.isSafeInteger(value) ? (value as number) : undefined);
export const flagOf = (value: unknown) => (typeof value === 'boolean' ? value : undefined);
export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
export const recordOf = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : {};
/** Returns the date in ISO format, or undefined. */
export function dateOf(value: unknown) {
  const time = typeof value === 'string' ? Date.parse(value) : Number.NaN;
  return Number.isNaN(time) ? undefined : new Date(time).toISOString();
}
export const oneOf = <Word extends string>(words: readonly Word[], value: unknown) =>
  words.find((word) => word === value);
