import { isObject } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';

/**
 * Parses one JSON value. A missing or null value gives the reader's default, and a value of the
 * wrong type throws a 'format' failure. Every result is plain JSON that the same reader accepts
 * again, so records need no writers.
 */
export type Reader<Value> = (value: unknown) => Value;
type Shape = Record<string, Reader<unknown>>;
type RecordOf<Fields extends Shape> = { readonly [Key in keyof Fields]: ReturnType<Fields[Key]> };

const isMissing = (value: unknown) => value === undefined || value === null;

function wrongType(): never {
  throw new Failure('format');
}

const typed =
  <Value>(hasType: (value: unknown) => boolean) =>
  (fallback?: Value): Reader<Value> =>
  (value) => {
    const given = value ?? fallback;
    return hasType(given) ? (given as Value) : wrongType();
  };

/** Without a fallback, these three require the value. */
export const textOr = typed<string>((value) => typeof value === 'string');
export const integerOr = typed<number>(Number.isInteger);
export const realOr = typed<number>(Number.isFinite);

export const text = textOr('');
export const integer = integerOr(0);
export const real = realOr(0);
export const flag = typed<boolean>((value) => typeof value === 'boolean')(false);
export const anyAsText: Reader<string> = (value) => String(value ?? '');

/** Accepts an integer or its digits. Anything else, and a negative number, gives 0. */
export const lenientCount: Reader<number> = (value) =>
  (typeof value === 'number' || typeof value === 'string') && /^\d+$/.test(String(value)) ? Number(value) : 0;

/** An ISO date, or null when it is missing or malformed. */
export const lenientDate: Reader<string | null> = (value) =>
  typeof value === 'string' && !Number.isNaN(Date.parse(value)) ? value : null;
export const date: Reader<string> = (value) => lenientDate(value) ?? wrongType();

export const optional =
  <Value>(read: Reader<Value>): Reader<Value | null> =>
  (value) =>
    isMissing(value) ? null : read(value);

/** Any other value gives the first word. */
export const oneOf =
  <Word extends string>(...words: [Word, ...Word[]]): Reader<Word> =>
  (value) =>
    words.find((word) => word === value) ?? words[0];

export const object: Reader<Record<string, unknown>> = (value) => {
  const given = value ?? {};
  return isObject(given) ? given : wrongType();
};

export const record =
  <Fields extends Shape>(fields: Fields): Reader<RecordOf<Fields>> =>
  (value) => {
    const row = object(value);
    const entries = Object.entries(fields).map(([key, read]) => [key, read(row[key])]);
    return Object.fromEntries(entries) as RecordOf<Fields>;
  };

/**
 * Like `record`, for a type of the contract. The compiler refuses names that `Sent` lacks, at every depth.
 */
export const backendRecord =
  <Sent>() =>
  <Fields extends Shape & ReadersOf<NamedIn<Sent, RecordOf<Fields>>>>(fields: Fields) =>
    record<Fields>(fields);
type ReadersOf<Values> = { [Name in keyof Values]: Reader<Values[Name]> };
/** `Value`, but with `never` for each name that `Sent` lacks. */
type NamedIn<Sent, Value> = Value extends readonly (infer Item)[]
  ? readonly NamedIn<Extract<Sent, readonly unknown[]>[number], Item>[]
  : Value extends object
    ? {
        readonly [Name in keyof Value]: Name extends keyof Sent
          ? NamedIn<NonNullable<Sent[Name]>, Value[Name]>
          : never;
      }
    : Value;

/** Unreadable rows are left out. */
export const list =
  <Value>(read: Reader<Value>): Reader<readonly Value[]> =>
  (value) => {
    const rows = value ?? [];
    if (!Array.isArray(rows)) wrongType();
    return rows.flatMap((row) => (isMissing(row) ? [] : (readOrNull(read, row) ?? [])));
  };

export function readOrNull<Value>(read: Reader<Value>, value: unknown) {
  try {
    return read(value);
  } catch (error) {
    if (error instanceof Failure) return null;
    throw error;
  }
}

/** Fields that share one reader: `each(integer, 'min', 'max')`. */
export const each = <Key extends string, Value>(read: Reader<Value>, ...keys: Key[]) =>
  Object.fromEntries(keys.map((key) => [key, read])) as Record<Key, Reader<Value>>;
