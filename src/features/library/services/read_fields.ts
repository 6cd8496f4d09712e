import { Failure } from '#platform/contract.ts';

type Row = Record<string, unknown>;

export const recordOf = (value: unknown): Row => (value && typeof value === 'object' ? (value as Row) : {});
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

/** Leaves out the rows that `read` rejects. */
export const readRows = <Item>(rows: unknown, read: (row: Row) => Item | null): Item[] =>
  (Array.isArray(rows) ? rows : []).flatMap((row) => read(recordOf(row)) ?? []);

/** Like `readRows`, but a response without a list is a failure and not an empty list. */
export function requireRows<Item>(rows: unknown, read: (row: Row) => Item | null) {
  if (!Array.isArray(rows)) throw new Failure('format');
  return readRows(rows, read);
}
