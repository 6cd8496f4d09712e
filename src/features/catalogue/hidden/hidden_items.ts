import { categoryIdsOf, categoryIdsOfVersion } from '#provider/catalogue/item_categories.ts';
import type { Film, LiveChannel, Series, TitleVersion } from '#provider/catalogue/records.ts';
import { HiddenIds } from '#text/hidden_ids.ts';

/** What the viewer's hidden categories hide of one list. */
export class HiddenItems {
  readonly #ids: HiddenIds;
  readonly #formerIds: HiddenIds;

  /** `former` are numbers that hidden categories had before, by which a list of an earlier version may go. */
  constructor(ids: HiddenIds, former: readonly string[] = []) {
    this.#ids = ids;
    this.#formerIds = HiddenIds.inList([{ name: null, ids: former }], []);
  }

  hides(item: Film | Series | LiveChannel) {
    const ids = categoryIdsOf(item);
    return this.#ids.hides(ids, 'isAdult' in item && item.isAdult) || this.#formerIds.hides(ids);
  }

  /** The title without its hidden versions. The one with the id `ownId` always stays. */
  offered<Title extends Film | Series>(title: Title, ownId?: number): Title {
    const { rawNames } = title;
    const versions: readonly TitleVersion[] = title.versions;
    const places = [...versions.keys()].filter((at) => {
      const version = versions[at]!;
      return version.id === ownId || !this.#ids.hidesAll(categoryIdsOfVersion(title, version));
    });
    // A title that is hidden as a whole can still be opened, for example from the history, with all versions.
    if (places.length === 0 || places.length === versions.length) return title;
    return {
      ...title,
      categoryIds: categoryIdsOf(title).filter((id) => !this.#ids.has(id)),
      versions: places.map((at) => versions[at]),
      rawNames: rawNames.length > 0 ? places.map((at) => rawNames[at]) : rawNames,
    };
  }

  /** The category under which the title is listed: its first one, unless that is hidden. */
  categoryOf(title: Film | Series) {
    return categoryIdsOf(title).find((id) => !this.#ids.has(id)) ?? null;
  }
}
