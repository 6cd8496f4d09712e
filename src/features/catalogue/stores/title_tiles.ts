import { KeptValue } from '#core/kept_value.ts';
import { doAtOnce, doInSlices } from '#core/time_slices.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { TitleGroups } from '../matching/title_groups.ts';
import type { IndexedTitles } from './indexed_titles.ts';
import { ListedCategories } from './listed_categories.ts';
import type { CatalogueTitle } from './title_index.ts';

/** More than any difference between languages. */
const UNREADABLE = 10;
const WITHOUT_PICTURE = 100;
/** Beyond them, it makes no difference how many an entry has. */
const MOST_VERSIONS = 10;

interface TitleTilesParts<Title extends CatalogueTitle> {
  readonly list: {
    readonly items: readonly Title[];
    readonly categories: readonly Category[];
    visibleItems(): readonly Title[];
    isVisible(title: Title): boolean;
    isReadable(title: Title): boolean;
  };
  readonly groups: TitleGroups<Title>;
  readonly index: Pick<
    IndexedTitles<Title>,
    'isReadingLanguages' | 'quickRankOf' | 'rankOf' | 'readLanguages'
  >;
  readonly uiLanguage: () => string;
  readonly hasFilmData: () => boolean;
}

/** Chooses the entry of each title that stands for it in rows and grids. */
export class TitleTiles<Title extends CatalogueTitle> {
  readonly #views = new KeptValue<Map<string, unknown>>();
  readonly #categories = new KeptValue<ListedCategories<Title>>();

  constructor(private readonly parts: TitleTilesParts<Title>) {}

  /** Those of the visible titles, or of the ones in these categories. */
  in(categoryIds: string | null): readonly Title[] {
    return this.keep(`tiles ${categoryIds}`, () => doAtOnce(this.#find(categoryIds)));
  }

  /** Returns the same view of the tiles until one of them can have changed. */
  keep<View>(name: string, make: () => View): View {
    const views = this.#currentViews();
    if (!views.has(name)) views.set(name, make());
    return views.get(name) as View;
  }

  /** The entries of one title, the one that suits the viewer best first. */
  bestFirst(copies: readonly Title[]): readonly Title[] {
    if (copies.length < 2) return copies;
    const { rankOf } = this.parts.index;
    const costs = new Map(copies.map((copy) => [copy, this.#costOf(copy, rankOf(copy))]));
    return copies.toSorted((a, b) => costs.get(a)! - costs.get(b)!);
  }

  /**
   * Finds the tiles of a whole list before somebody asks for them, which would block the page. Resolves to true
   * if better ones have been found since.
   */
  async readAhead() {
    const { list, groups, index } = this.parts;
    const { items } = list;
    const [hasReadLanguages, categories] = await Promise.all([
      index.readLanguages([...groups.all].flat()),
      doInSlices(ListedCategories.read(items)),
    ]);
    if (items !== list.items) return false;
    this.#categories.get([items], () => categories);
    const views = this.#currentViews();
    const tiles = await doInSlices(this.#find(null));
    if (views === this.#currentViews()) this.keep('tiles null', () => tiles);
    return hasReadLanguages && items === list.items;
  }

  #currentViews() {
    const { list, groups, index, uiLanguage, hasFilmData } = this.parts;
    const inputs = [list.visibleItems(), list.categories, groups.current, uiLanguage(), hasFilmData()];
    return this.#views.get([...inputs, index.isReadingLanguages], () => new Map());
  }

  #find(categoryIds: string | null) {
    const { list, groups, index } = this.parts;
    const { items } = list;
    const entries = categoryIds === null ? list.visibleItems() : this.#entriesIn(categoryIds);
    const costs = this.keep('costs', () => new Float32Array(items.length));
    return groups.oneOfEach(entries, (place) => {
      const title = items[place]!;
      costs[place] ||= this.#costOf(title, index.quickRankOf(title));
      return costs[place];
    });
  }

  #entriesIn(categoryIds: string) {
    const { list } = this.parts;
    const { items } = list;
    const categories = this.#categories.get([items], () => doAtOnce(ListedCategories.read(items)));
    return categories.titlesOf(categoryIds).filter(list.isVisible);
  }

  /** The lowest suits the viewer best. */
  #costOf(title: Title, rank: number) {
    const { list, hasFilmData } = this.parts;
    // Film data has a poster of most titles, whatever the list names.
    const withoutPicture = hasFilmData() ? 0.5 : WITHOUT_PICTURE;
    const hasPicture = title.posterUrl || title.backdropUrl;
    const versions = Math.min(title.versions.length, MOST_VERSIONS);
    const cost = rank + (list.isReadable(title) ? 0 : UNREADABLE) + (hasPicture ? 0 : withoutPicture);
    return cost - versions / (3 * MOST_VERSIONS);
  }
}
