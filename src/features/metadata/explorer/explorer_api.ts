import type { BackendClient, CallOptions } from '#core/net/backend_client.ts';
import { BackendRefusal, readData } from '#core/net/response_envelope.ts';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { isObject, type Row } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';

/** For calls that name no limit of their own, so that no screen waits forever. */
const DEFAULT_TIMEOUT_MS = 20_000;

export type ExplorerHttp = Pick<BackendClient, 'get' | 'post'>;

/** A template tag that percent-encodes every value: encoded`/explorer/item/${id}`. */
export function encoded(parts: TemplateStringsArray, ...values: (string | number)[]) {
  // Address parsers resolve "." and ".." even when they are percent-encoded.
  if (values.some((value, at) => parts[at]!.endsWith('/') && /^\.{0,2}$/.test(String(value))))
    throw new Failure('format', 'not a usable id');
  return String.raw({ raw: parts }, ...values.map((value) => encodeURIComponent(value)));
}

/** Sends explorer calls and returns their `data`. Every other outcome throws a `Failure`. */
export class ExplorerApi {
  constructor(private readonly http: ExplorerHttp) {}

  async get(path: string, options: CallOptions = {}) {
    return dataOf(await this.http.get(path, { timeoutMs: DEFAULT_TIMEOUT_MS, ...options }));
  }

  async post(path: string, body: object, options: CallOptions = {}) {
    return dataOf(await this.http.post(path, body, { timeoutMs: DEFAULT_TIMEOUT_MS, ...options }));
  }
}

const dataOf = (response: WholeAnswer) => requireObject(readData(response));

export function requireObject(value: unknown): Row {
  if (!isObject(value)) throw new Failure('format');
  return value;
}

export function requireObjects(value: unknown): Row[] {
  if (!Array.isArray(value)) throw new Failure('format');
  return value.filter(isObject);
}

/** For `.catch(nullIfNotFound)`: any other failure is thrown on. */
export function nullIfNotFound(error: unknown) {
  if (error instanceof BackendRefusal && error.status === 404) return null;
  throw error;
}
