/** A whole number. Clients refuse 12.5 and "12". */
export type Int = number;

/** An instant in ISO 8601 with its time zone, such as "2026-05-01T18:30:00Z". */
export type DateTime = string;

/** A day, such as "2026-05-01". */
export type Day = string;

/** May be null or missing. */
export type Maybe<Value> = Value | null | undefined;

/** What a call may say about itself. Each file lists those of its subject under their method and path. */
export interface Call {
  /** The values behind the "?" of the address. */
  query?: object;
  /** The request's JSON. */
  body?: object;
  /** The member `data` of the response. Without it, only the status counts. */
  data?: unknown;
  /** The whole response, for the few calls that have no `data`. */
  response?: unknown;
  /** The status that means success, where it is not 200. */
  status?: 200 | 201;
}

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** The paths that a list of calls, given by its keys, has for a method. */
export type PathOf<Key, Verb extends Method> = Key extends `${Verb} ${infer Path}` ? Path : never;

/**
 * The names that an object has, with values that must still be read, because the
 * other side may send anything.
 */
export type Unread<Sent> = { readonly [Name in Sent extends unknown ? keyof Sent : never]?: unknown };

/**
 * Other names under which some backends send a record's values. Clients look there when the usual member is
 * missing, so a new backend can ignore them.
 */
export type Aliases<Name extends string> = { [Other in Name]?: unknown };
