import type {
  BackendClient,
  CallOptions,
  GetPath,
  PathFor,
  PostBody,
  PostPath,
} from '#core/net/backend_client.ts';
import { BackendRefusal, readMembers } from '#core/net/response_envelope.ts';
import { isObject, type Row } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';

/** For calls that name no limit of their own, so that no screen waits forever. */
const DEFAULT_TIMEOUT_MS = 20_000;

export type ExplorerHttp = Pick<BackendClient, 'get' | 'post'>;

/** Sends explorer calls and returns their `data`. Every other outcome throws a `Failure`. */
export class ExplorerApi {
  constructor(private readonly http: ExplorerHttp) {}

  async get<Template extends GetPath>(path: PathFor<Template>, options: CallOptions = {}) {
    return readMembers(await this.http.get(path, { timeoutMs: DEFAULT_TIMEOUT_MS, ...options }));
  }

  async post<Template extends PostPath>(
    path: PathFor<Template>,
    body: PostBody<Template>,
    options: CallOptions = {},
  ) {
    return readMembers(await this.http.post(path, body, { timeoutMs: DEFAULT_TIMEOUT_MS, ...options }));
  }
}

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
