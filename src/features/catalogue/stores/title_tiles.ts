import { KeptValue } from '#core/kept_value.ts';
import { doAtOnce, doInSlices, type SlicedWork } from '#core/time_slices.ts';
import { hasPicture } from '#core/titles.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { TitleGroups } from '../matching/title_groups.ts';
import type { IndexedTitles } from './indexed_titles.ts';
import { ListedCategories } from './listed_categories.ts';
import type { CatalogueTitle } from './title_index.ts';

/** More than any difference between the ranks of languages. */
const UNREADABLE = 10;
/** This and the worth of the versions are less. */
const WITHOUT_PICTURE = 0.5;
/** More versions than these make an entry no better. */
const MOST_VERSIONS = 10;
const TITLES_IN_A_STEP = 5000;

interface TitleTilesParts<Title extends CatalogueTitle> {
  readonly list: {
    readonly items: readonly Title[];
    readonly categories: readonly Category[];
    placeOf(id: number): number;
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
}

/** Chooses the entry of each title that stands for it in rows and grids. */
export class TitleTiles<Title extends CatalogueTitle> {
  readonly #views = new KeptValue<Map<string, unknown>>();
  readonly #categories = new KeptValue<ListedCategories<Title>>();
  /**
   * For each entry that has others beside it, the place of the first one plus 1, else 0. Looking at 150,000 entries
   * instead takes 40 ms.
   */
  readonly #firstPlaces = new KeptValue<Int32Array>();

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

  /** The entries of one title, the one that suits the viewer best first. Of equal ones, the first of the list. */
  bestFirst(copies: readonly Title[]): readonly Title[] {
    if (copies.length < 2) return copies;
    const { rankOf } = this.parts.index;
    const costs = new Map(copies.map((copy) => [copy, this.#costOf(copy, rankOf(copy))]));
    const { list } = this.parts;
    return copies.toSorted(
      (a, b) => costs.get(a)! - costs.get(b)! || list.placeOf(a.id) - list.placeOf(b.id),
    );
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
    const { list, groups, index, uiLanguage } = this.parts;
    const inputs = [list.visibleItems(), list.categories, groups.current, uiLanguage()];
    return this.#views.get([...inputs, index.isReadingLanguages], () => new Map());
  }

  /** Takes the entry with the lowest cost of each title, in the place of the first. */
  *#find(categoryIds: string | null): SlicedWork<readonly Title[]> {
    const { list, groups, index } = this.parts;
    const { items } = list;
    const entries = categoryIds === null ? list.visibleItems() : this.#entriesIn(categoryIds);
    if (groups.isEmpty) return entries;
    const firstPlaces = this.#firstPlaces.get([groups.current, items], () => this.#findFirstPlaces());
    const costs = this.keep('costs', () => new Float32Array(items.length));
    const costAt = (place: number) => {
      const title = items[place]!;
      costs[place] ||= this.#costOf(title, index.quickRankOf(title));
      return costs[place];
    };
    const tiles: Title[] = [];
    /** The tile of each title, and its cost, by the place of the title's first entry. */
    const taken = new Map<number, { at: number; cost: number }>();
    let place = -1;
    let steps = 0;
    for (const entry of entries) {
      if (++steps % TITLES_IN_A_STEP === 0) yield;
      // The entries are in the order of the list.
      do place++;
      while (items[place] !== entry && place < items.length);
      const first = firstPlaces[place]!;
      const tile = first > 0 ? taken.get(first) : undefined;
      if (!tile) {
        tiles.push(entry);
        if (first > 0) taken.set(first, { at: tiles.length - 1, cost: costAt(place) });
      } else if (costAt(place) < tile.cost) {
        tiles[tile.at] = entry;
        tile.cost = costAt(place);
      }
    }
    return tiles;
  }

  #findFirstPlaces() {
    const { list, groups } = this.parts;
    const places = new Int32Array(list.items.length);
    for (const title of groups.all) {
      const first = list.placeOf(title[0]!.id) + 1;
      for (const { id } of title) places[list.placeOf(id)] = first;
    }
    return places;
  }

  #entriesIn(categoryIds: string) {
    const { list } = this.parts;
    const { items } = list;
    const categories = this.#categories.get([items], () => doAtOnce(ListedCategories.read(items)));
    return categories.titlesOf(categoryIds).filter(list.isVisible);
  }

  /**
   * The lowest suits the viewer best. Letters that they read count more than the language, and this more than a
   * picture, which another entry lends, and the number of versions.
   */
  #costOf(title: Title, rank: number) {
    const versions = Math.min(title.versions.length, MOST_VERSIONS);
    const unreadable = this.parts.list.isReadable(title) ? 0 : UNREADABLE;
    const cost = rank + unreadable + (hasPicture(title) ? 0 : WITHOUT_PICTURE);
    return cost - versions / (3 * MOST_VERSIONS);
  }
}
