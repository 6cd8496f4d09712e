import { TimeSlices } from '#core/time_slices.ts';
import type { TitleLook } from '#core/titles.ts';
import { type CatalogueTitle, categoryIdsOf, splitCategoryIds, type Titles } from '#features/catalogue';
import type { Category } from '#provider/catalogue/records.ts';
import { labelCategories } from '#text/category_labels.ts';
import {
  type CategoryFamily,
  categoryBadge,
  categoryFamilies,
  categoryFamilyOf,
  dominantCategoryPrefix,
} from '#text/category_names.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import { platformOfCategoryName } from '#text/platforms.ts';
import type { FilmsOrSeries } from '../browse_services.ts';
import { FAN_LENGTH } from '../hub_data/build_hub.ts';
import type { CategoryLink } from '../hub_data/hub.ts';
import { timestampOf } from './title_orders.ts';

const TITLES_PER_SLICE = 3000;

export interface CategoryIndexRow extends CategoryLink {
  readonly family: CategoryFamily;
  readonly badge: string | null;
  readonly count: number;
  /** The newest titles with a picture, for the fan of posters. */
  readonly newest: readonly TitleLook[];
}

export interface CategoryIndex {
  readonly rows: readonly CategoryIndexRow[];
  readonly total: number;
}

interface CategoryTally {
  readonly category: Category;
  readonly titles: CatalogueTitle[];
  readonly newest: { timestamp: number; look: TitleLook }[];
}

type LookOf = (title: CatalogueTitle) => TitleLook;

/**
 * Counts the titles of all categories in one pass. Leaves out those that are empty,
 * and will not be filled later.
 */
export async function buildCategoryIndex({
  titles,
  categories,
  allCategories,
  lookOf,
  copies,
  hasMorePages,
}: {
  titles: readonly CatalogueTitle[];
  categories: readonly Category[];
  /** With the hidden ones, among which the others are named. */
  allCategories: readonly Category[];
  lookOf: LookOf;
  copies: Pick<Titles['copies'], 'oneOfEachListed'>;
  /** A portal loads its categories when they are opened. */
  hasMorePages: (categoryIds: string) => boolean;
}): Promise<CategoryIndex> {
  const tallies = categories.map((category): CategoryTally => ({ category, titles: [], newest: [] }));
  const tallyOf = new Map<string, CategoryTally>();
  for (const tally of tallies)
    for (const id of splitCategoryIds(tally.category.id)) if (!tallyOf.has(id)) tallyOf.set(id, tally);

  const slices = new TimeSlices();
  for (const [at, title] of titles.entries()) {
    if (at % TITLES_PER_SLICE === 0) await slices.rest();
    const timestamp = timestampOf(title);
    for (const id of categoryIdsOf(title)) {
      const tally = tallyOf.get(id);
      if (!tally || tally.titles.at(-1) === title) continue;
      tally.titles.push(title);
      const { newest } = tally;
      const place = newest.findLastIndex((other) => other.timestamp >= timestamp) + 1;
      if (place >= FAN_LENGTH) continue;
      const look = lookOf(title);
      const picture = pictureIn(look);
      if (!picture || newest.some((other) => pictureIn(other.look) === picture)) continue;
      newest.splice(place, 0, { timestamp, look });
      newest.splice(FAN_LENGTH);
    }
  }

  const counted: (CategoryTally & { count: number })[] = [];
  for (const tally of tallies) {
    await slices.rest();
    counted.push({ ...tally, count: copies.oneOfEachListed(tally.titles).length });
  }
  const prefix = dominantCategoryPrefix(allCategories);
  const labelOf = labelCategories(allCategories);
  const rows = counted
    .filter(({ count, category }) => count > 0 || hasMorePages(category.id))
    .map(({ category, count, newest }) => ({
      ids: category.id,
      label: labelOf(category),
      family: categoryFamilyOf(category.name, prefix),
      badge: categoryBadge(category.name),
      platform: platformOfCategoryName(category.name),
      count,
      newest: newest.map(({ look }) => look),
    }));
  return { rows, total: titles.length };
}

const pictureIn = ({ posterUrl, backdropUrl }: TitleLook) => posterUrl || backdropUrl;

/** Changes whenever the index of the store would. A portal's further pages do not count. */
export function categoryIndexSignature(store: FilmsOrSeries) {
  const titles = store.hasPages
    ? `lazy ${store.items.length > 0}`
    : `${store.revision} ${store.copies.revision} ${store.items.length}`;
  const categories = store.visibleCategories().map(({ id, name }) => id + name + store.hasMorePages(id));
  return [store.activePlaylistId, store.loadGeneration, titles, ...categories].join('\n');
}

/** Keeps one index for the films and one for the series, and shares a build between screens. */
export class CategoryIndexCache {
  readonly #builds = new Map<FilmsOrSeries, { signature: string; done: Promise<CategoryIndex> }>();

  constructor(private readonly lookOf: LookOf) {}

  /** A build that failed is started again by the next call. */
  ensureCategoryIndex(store: FilmsOrSeries) {
    const signature = categoryIndexSignature(store);
    const known = this.#builds.get(store);
    if (known?.signature === signature) return known.done;
    const done = buildCategoryIndex({
      titles: store.visibleItems(),
      categories: store.visibleCategories(),
      allCategories: store.categories,
      lookOf: this.lookOf,
      copies: store.copies,
      hasMorePages: (ids) => store.hasMorePages(ids),
    });
    this.#builds.set(store, { signature, done });
    done.catch(() => this.#builds.get(store)?.done === done && this.#builds.delete(store));
    return done;
  }

  reset() {
    this.#builds.clear();
  }
}

export const familyCounts = ({ rows }: CategoryIndex) =>
  categoryFamilies
    .map((family) => ({ family, count: rows.filter((row) => row.family === family).length }))
    .filter(({ count }) => count > 0);

export function categoriesMatching({ rows }: CategoryIndex, family: CategoryFamily | null, query: string) {
  const wanted = comparableWords(query);
  return rows.filter(
    (row) => (family === null || row.family === family) && hasWords(comparableWords(row.label), wanted),
  );
}

/**
 * What the list of categories shows. A search looks through all families; only several families get headings.
 */
export function categorySections(index: CategoryIndex, selected: CategoryFamily | null, query: string) {
  const isSearching = query.trim() !== '';
  const families = familyCounts(index);
  const sections =
    isSearching || selected || families.length < 2
      ? [{ family: null, rows: categoriesMatching(index, isSearching ? null : selected, query) }]
      : families.map(({ family }) => ({ family, rows: categoriesMatching(index, family, '') }));
  return sections.filter(({ rows }) => rows.length > 0);
}
