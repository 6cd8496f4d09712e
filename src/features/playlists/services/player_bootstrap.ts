import type { BackendClient } from '#core/net/backend_client.ts';
import { readData } from '#core/net/response_envelope.ts';
import { isObject, objectsOf, textOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { Category } from '#provider/catalogue/records.ts';

const PATIENCE_MS = 25_000;
const LISTS = { channels: 'live', movies: 'vod', series: 'series' } satisfies Record<CatalogueKind, string>;

/** Categories by kind. Kinds of which none are known are left out. */
export type PlaylistCategories = Partial<Record<CatalogueKind, readonly Category[]>>;

/** The categories of the playlist that is active at the backend, all in one answer. */
export async function fetchPlayerBootstrap(http: Pick<BackendClient, 'get'>) {
  const data = readData(await http.get('/player/bootstrap', { timeoutMs: PATIENCE_MS }));
  const part = (name: string) => (isObject(data) && isObject(data[name]) ? data[name] : {});
  const categories: PlaylistCategories = {};
  for (const [kind, name] of Object.entries(LISTS)) {
    // Merged like the provider's own list, which replaces this one later.
    const list = mergedCategories(objectsOf(part(name).categories));
    if (list.length > 0) categories[kind as CatalogueKind] = list;
  }
  return { playlistId: textOf(part('playlist').id), categories };
}
