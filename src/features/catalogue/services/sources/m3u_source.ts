/*
 * Serves lists and categories from a playlist that the client reads on the device. `fetchItems`
 * has three outcomes: a fresh list, KEEP_HELD when the items in hand can stay, or null when there
 * is nothing to offer.
 */
import type { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import type { TitleKind } from '#core/titles.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import type { DeviceM3uCatalogue } from '#provider/m3u/device_m3u_catalogue.ts';
import { type CatalogueSource, type ItemsRequest, KEEP_HELD } from '../catalogue_source.ts';

/** A playlist that the device downloads and reads itself. */
export class M3uSource implements CatalogueSource {
  readonly comesWhole = true;

  constructor(
    readonly client: DeviceM3uCatalogue,
    private readonly folder: CatalogueFolder,
    private readonly limit: number | null,
    /** What the category of titles without a group is called. */
    private readonly nameOfOthers: () => string,
  ) {}

  get failure() {
    return this.client.failure;
  }

  async fetchItems<Kind extends CatalogueKind>(
    kind: Kind,
    { key, isBackground, held, reuseItem }: ItemsRequest<CatalogueItems[Kind]>,
  ) {
    // Without a key there is no staging path, and both the fetch and the clean-up below get null.
    const path = key === null ? null : this.folder.stagingPath(key);
    const fetched = await this.client.fetchList(kind, { path, reuseItem, limit: this.limit });
    if (fetched) return { items: fetched.items, stagedFile: fetched.storedAt, isCompared: true };
    // No list came, so a file that was begun at the staging path must not stay behind.
    await this.folder.discardStagedFile(path);
    // `hasCatalogue` is asked only in the background or when items are held. A viewer's load with
    // nothing held gets null straight away.
    const isHeldGoodEnough = (isBackground || held().length > 0) && (await this.client.hasCatalogue());
    return isHeldGoodEnough ? KEEP_HELD : null;
  }

  async fetchCategories(kind: CatalogueKind) {
    const rows = await this.client.fetchCategories(kind);
    if (!rows) return null;
    const others = rows.find((row) => row.category_name === '');
    const groups = mergedCategories(rows);
    if (!others) return groups;
    // The row with the empty name holds the titles without a group. It goes last, under a name
    // that is asked for on each call.
    return [...groups, { id: String(others.category_id), name: this.nameOfOthers(), isUnnamed: true }];
  }

  async fetchSearchPool<Kind extends TitleKind>(kind: Kind) {
    const fetched = await this.client.fetchList(kind, { need: 'at-hand', isLight: true });
    return fetched?.items ?? null;
  }
}
