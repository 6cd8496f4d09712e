import { KeptValue } from '#core/kept_value.ts';
import { type CatalogueTitle, type ListedTitle, ROW_LENGTH, type Titles } from '#features/catalogue';
import type { Category } from '#provider/catalogue/records.ts';
import { isAdultCategory } from '#text/genre_words.ts';

const FEWEST_IN_ROW = 3;
const MOST_CATEGORY_ROWS = 8;
/** Several of them can be one title. */
const SPARE_LENGTH = 5 * ROW_LENGTH;
/** With fewer TMDB matches, the top-rated row is filled from the provider's own ratings. */
const FEWEST_TOP_RATED = 12;
const NO_TITLES: readonly never[] = [];

/** The films or the series of the active playlist. */
export interface ListedTitles<Title extends CatalogueTitle> extends Titles<Title> {
  readonly tmdbLists: {
    readonly trending: readonly ListedTitle[];
    readonly topRated: readonly ListedTitle[] | null;
  };
  visibleCategories(): readonly Category[];
}

/**
 * The rows that films and series have in common. They are made of the list's tiles, so they need not know of
 * copies. A row is the same array until something in it can have changed.
 */
export abstract class TitleRows<Title extends CatalogueTitle> {
  readonly #rows = new Map<string, KeptValue<unknown>>();

  constructor(protected readonly titles: ListedTitles<Title>) {}

  /** The visible titles that TMDB lists as trending this week, with TMDB's backdrops. */
  get trending() {
    const { trending } = this.titles.tmdbLists;
    return this.row('trending', [trending], () => this.#rowOf(this.#matchList(trending)));
  }

  /** The same for TMDB's top-rated titles, in an order that changes with each load. */
  get topRated() {
    const { topRated } = this.titles.tmdbLists;
    return this.row('topRated', [topRated], () => {
      if (!topRated) return NO_TITLES;
      const matches = this.#matchList(topRated);
      const row = this.#rowOf(matches);
      if (row.length >= FEWEST_TOP_RATED) return row;
      return [...row, ...this.titles.distinct(this.bestRated(), ROW_LENGTH - row.length, matches.keys())];
    });
  }

  /** Every visible title that is in TMDB's top-rated list. */
  get allTopRated() {
    const { topRated } = this.titles.tmdbLists;
    return this.row('allTopRated', [topRated], () => [...this.#matchList(topRated ?? []).keys()]);
  }

  /** What was added or changed last. */
  abstract recent(): readonly Title[];

  /** `ids` is one category id or a comma-separated list. */
  abstract inCategories(ids: string): readonly Title[];

  protected abstract countIn(categoryIds: string): number;

  /** The first categories that have enough titles for a row. */
  categories() {
    const categories = this.titles.visibleCategories();
    return this.row('categories', [categories], () => {
      const filled: Category[] = [];
      for (const category of categories) {
        if (filled.length === MOST_CATEGORY_ROWS) break;
        if (!isAdultCategory(category.name) && this.countIn(category.id) >= FEWEST_IN_ROW)
          filled.push(category);
      }
      return filled;
    });
  }

  /** The best titles by the provider's own ratings. */
  protected bestRated() {
    return this.row('bestRated', [], () =>
      this.#rowFrom(topRatedOf(this.titles.tiles(), this.titles.mayLead)),
    );
  }

  /** Makes a row again when the list has changed in any way, or for another `from`. */
  protected row<Row>(name: string, from: readonly unknown[], make: () => Row): Row {
    const kept = this.#rows.get(name) ?? new KeptValue();
    this.#rows.set(name, kept);
    return kept.get([this.titles.revision, ...from], make) as Row;
  }

  /** The titles with the highest scores, best first, without those that are scored null. */
  protected highest<Score extends string | number>(
    scoreOf: (title: Title) => Score | null,
    isFit = this.titles.mayLead,
  ) {
    return this.#rowFrom(highestOf(this.titles.tiles(), scoreOf, isFit));
  }

  /** The first titles that fit, in catalogue order. */
  protected first(isFit: (title: Title) => boolean, titles = this.titles.tiles()) {
    return this.#rowFrom(fittingIn(titles, isFit));
  }

  #rowFrom(ranked: Iterable<Title>) {
    return picturedFirst(this.titles.distinct(ranked, ROW_LENGTH), (title) => isPictured(this.titles, title));
  }

  #matchList(list: readonly ListedTitle[]) {
    const matches = new Map<Title, ListedTitle>();
    for (const listed of list) {
      const tile = this.titles.tileFor(listed);
      if (tile && !matches.has(tile) && !this.titles.isForAdults(tile)) matches.set(tile, listed);
    }
    return matches;
  }

  #rowOf(matches: ReadonlyMap<Title, ListedTitle>): readonly Title[] {
    return [...matches].slice(0, ROW_LENGTH).map(([item, { tmdbId, backdropUrl }]) => ({
      ...item,
      tmdbId: item.tmdbId ?? tmdbId,
      backdropUrl,
    }));
  }
}

/** Whether it has a picture to be drawn with, be it that of another entry of the same title. */
export const isPictured = (titles: Pick<Titles, 'posterOf'>, title: CatalogueTitle) =>
  Boolean(title.backdropUrl || titles.posterOf(title));

/** A row begins with pictures. */
export const picturedFirst = <Item>(row: readonly Item[], hasOne: (item: Item) => boolean) => [
  ...row.filter(hasOne),
  ...row.filter((item) => !hasOne(item)),
];

/** Looks no further than somebody reads. */
function* fittingIn<T>(titles: readonly T[], isFit: (title: T) => boolean) {
  for (const title of titles) if (isFit(title)) yield title;
}

/**
 * Returns more of the highest-scoring titles than a row has, best first, skipping those scored null. `isFit` may
 * be slow: it is only called for titles that would be returned.
 */
function highestOf<T, Score extends string | number>(
  titles: readonly T[],
  scoreOf: (title: T) => Score | null,
  isFit: (title: T) => boolean,
): readonly T[] {
  const row: { title: T; score: Score }[] = [];
  for (const title of titles) {
    const score = scoreOf(title);
    const last = row[SPARE_LENGTH - 1];
    if (score === null || (last && score <= last.score) || !isFit(title)) continue;
    const after = row.findIndex((other) => other.score < score);
    row.splice(after < 0 ? row.length : after, 0, { title, score });
    row.length = Math.min(row.length, SPARE_LENGTH);
  }
  return row.map(({ title }) => title);
}

/** Weights ratings as if each version were a vote, because a single top rating proves little. */
function topRatedOf<T extends CatalogueTitle>(
  titles: readonly T[],
  isFit: (title: T) => boolean,
): readonly T[] {
  const rated = titles.filter((title) => (title.rating ?? 0) > 0 && title.tmdbId);
  if (rated.length === 0) return [];
  let highest = 0;
  let sum = 0;
  for (const { rating } of rated) {
    highest = Math.max(highest, rating!);
    sum += rating!;
  }
  const mean = sum / rated.length;
  const threshold = Math.max(mean, 0.6 * (highest > 5 ? 10 : 5));
  const scoreOf = ({ rating, versions: { length: votes } }: T) =>
    rating! < threshold ? null : (votes / (votes + 3)) * rating! + (3 / (votes + 3)) * mean;
  return highestOf(rated, scoreOf, isFit);
}
