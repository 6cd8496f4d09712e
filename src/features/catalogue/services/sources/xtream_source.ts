import { toFailure } from '#core/services/failure.ts';
import type { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import type { TitleKind } from '#core/titles.ts';
import type { Failure } from '#platform/contract.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import type { XtreamClient } from '#provider/xtream/xtream_client.ts';
import {
  type CatalogueFetch,
  type CatalogueSource,
  type ItemsRequest,
  UNCHANGED,
} from '../catalogue_source.ts';

const CATEGORY_ACTIONS = {
  movie: 'get_vod_categories',
  series: 'get_series_categories',
  channel: 'get_live_categories',
} satisfies Record<CatalogueKind, string>;

/**
 * Requests lists directly from the playlist's Xtream server. On failure it returns
 * null, so the backend is tried.
 */
export class XtreamSource implements CatalogueSource {
  constructor(
    readonly client: XtreamClient,
    private readonly folder: CatalogueFolder,
    /** How many films or series this device can hold. */
    private readonly limit: number | null,
    /** What makes another list of the same answer: the version that reads it, and the viewer's language. */
    private readonly markOf: () => Promise<string | null>,
  ) {}

  async fetchCategories(kind: CatalogueKind) {
    const rows = await this.client.rowsOf(CATEGORY_ACTIONS[kind]);
    return rows && mergedCategories(rows);
  }

  async fetchSearchPool<Kind extends TitleKind>(kind: Kind) {
    return (await this.client.fetchList(kind, { isLight: true }))?.items ?? null;
  }

  async fetchItems<Kind extends CatalogueKind>(
    kind: Kind,
    { key, reuseItem, shown }: ItemsRequest<CatalogueItems[Kind]>,
  ): Promise<CatalogueFetch<CatalogueItems[Kind]> | typeof UNCHANGED | null> {
    const path = key === null ? null : this.folder.stagingPath(key);
    let refusal: Failure | null = null;
    try {
      const mark = await this.markOf();
      const sum = mark === null ? null : { mark, known: shown?.checksum ?? null };
      const fetched = await this.client.fetchList(kind, { path, reuseItem, limit: this.limit, sum });
      if (fetched?.isUnchanged) return UNCHANGED;
      if (fetched) return { items: fetched.items, stagedFile: fetched.storedAt, checksum: fetched.checksum };
    } catch (error) {
      const failure = toFailure(error);
      // The backend would get the same endless list.
      if (failure.code === 'too-large') throw failure;
      if (failure.code === 'list-refused') refusal = failure;
    }
    // The worker may have written the file before the request was cancelled.
    await this.folder.discardStagedFile(path);
    if (refusal) throw refusal;
    return null;
  }
}
