import { categoryIdsOf, categoryIdsOfVersion } from '#provider/catalogue/item_categories.ts';
import type { Film, LiveChannel, Series, TitleVersion } from '#provider/catalogue/records.ts';
import type { HiddenIds } from '#text/hidden_ids.ts';

/** What the viewer's hidden categories hide of one list. */
export class HiddenItems {
  constructor(private readonly ids: HiddenIds) {}

  hides(item: Film | Series | LiveChannel) {
    return this.ids.hides(categoryIdsOf(item), 'isAdult' in item && item.isAdult);
  }

  /** The title without its hidden versions. The one with the id `ownId` always stays. */
  offered<Title extends Film | Series>(title: Title, ownId?: number): Title {
    const { rawNames } = title;
    const versions: readonly TitleVersion[] = title.versions;
    const places = [...versions.keys()].filter((at) => {
      const version = versions[at]!;
      return version.id === ownId || !this.ids.hidesAll(categoryIdsOfVersion(title, version));
    });
    // A title that is hidden as a whole can still be opened, for example from the history, with all versions.
    if (places.length === 0 || places.length === versions.length) return title;
    return {
      ...title,
      categoryIds: categoryIdsOf(title).filter((id) => !this.ids.hidesAll([id])),
      versions: places.map((at) => versions[at]),
      rawNames: rawNames.length > 0 ? places.map((at) => rawNames[at]) : rawNames,
    };
  }

  /** The category under which the title is listed: its first one, unless that is hidden. */
  categoryOf(title: Film | Series) {
    return categoryIdsOf(title).find((id) => !this.ids.hidesAll([id])) ?? null;
  }
}
