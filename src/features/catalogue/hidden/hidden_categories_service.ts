import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readData } from '#core/net/response_envelope.ts';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { isObject } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import { type HiddenCategoryKind, hiddenCategoriesFromJson } from './hidden_categories.ts';

export interface HiddenScope {
  readonly profileId: string;
  readonly playlistId: string;
}

const PATH = '/profiles/:id/hidden-categories';
const TIMEOUT_MS = 15_000;

/** Reads and writes a profile's hidden categories on the backend. Rejects when a request fails. */
export class HiddenCategoriesService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'put'>) {}

  async fetchHiddenCategories({ profileId, playlistId }: HiddenScope) {
    const path = pathTo(PATH, { id: profileId, playlistId });
    return read(await this.http.get(path, { timeoutMs: TIMEOUT_MS }));
  }

  /** Returns the resulting hidden categories of all kinds. */
  async uploadHiddenCategories(
    { profileId, playlistId }: HiddenScope,
    kind: HiddenCategoryKind,
    ids: ReadonlySet<string>,
  ) {
    const body = { playlistId, kind, categoryIds: [...ids].sort() };
    return read(await this.http.put(pathTo(PATH, { id: profileId }), body, { timeoutMs: TIMEOUT_MS }));
  }
}

function read(answer: WholeAnswer) {
  const data = readData(answer);
  if (!isObject(data)) throw new Failure('format');
  return hiddenCategoriesFromJson(data);
}
