import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { objectsOf, rowOf, textOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { Category } from '#provider/catalogue/records.ts';

const PATIENCE_MS = 25_000;
const LISTS = [
  ['channel', 'live'],
  ['movie', 'vod'],
  ['series', 'series'],
] as const satisfies readonly [CatalogueKind, keyof Api.Bootstrap][];

/** Categories by kind. Kinds of which none are known are left out. */
export type PlaylistCategories = Partial<Record<CatalogueKind, readonly Category[]>>;

/** The categories of the playlist that is active at the backend, all in one answer. */
export async function fetchPlayerBootstrap(http: Pick<BackendClient, 'get'>) {
  const data = readMembers(await http.get('/player/bootstrap', { timeoutMs: PATIENCE_MS }));
  const categories: PlaylistCategories = {};
  for (const [kind, name] of LISTS) {
    const part: Api.Unread<Api.Bootstrap['live']> = rowOf(data[name]);
    // Merged like the provider's own list, which replaces this one later.
    const list = mergedCategories(objectsOf(part.categories));
    if (list.length > 0) categories[kind] = list;
  }
  const playlist: Api.Unread<Api.Bootstrap['playlist']> = rowOf(data.playlist);
  return { playlistId: textOf(playlist.id), categories };
}
