import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { type HiddenCategory, withOwnEntries } from '#text/hidden_ids.ts';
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
    return hiddenCategoriesFromJson(readMembers(await this.http.get(path, { timeoutMs: TIMEOUT_MS })));
  }

  /**
   * Returns the resulting hidden categories of all kinds. `names` are only for backends that keep them: a strict one could
   * refuse the numbers, too.
   */
  async uploadHiddenCategories(
    { profileId, playlistId }: HiddenScope,
    kind: HiddenCategoryKind,
    numbers: ReadonlySet<string>,
    names: readonly HiddenCategory[] | null = null,
  ) {
    const path = pathTo(PATH, { id: profileId });
    const own = names && withOwnEntries(names).map((one) => ({ ...one, ids: [...one.ids] }));
    const body = { playlistId, kind, categoryIds: [...numbers].sort(), ...(own && { names: own }) };
    return hiddenCategoriesFromJson(readMembers(await this.http.put(path, body, { timeoutMs: TIMEOUT_MS })));
  }
}
