import { TimeSlices } from '#core/time_slices.ts';
import {
  type CatalogueTitle,
  categoryIdsOf,
  itemYear,
  nameOfTitle,
  ROW_LENGTH,
  splitCategoryIds,
} from '#features/catalogue';
import type { Category } from '#provider/catalogue/records.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import { titleLookupKey } from '#text/title_keys.ts';
import { timestampOf } from '../data/title_orders.ts';
import { hasPicture } from '../data/title_rows.ts';

/** Rows leave out what stands in the rows above, so there have to be more titles than fit one. */
const SPARE_LENGTH = 3 * ROW_LENGTH;
/** No well-known film is rated higher. A 10 comes from one or two votes. */
const HIGHEST_CREDIBLE_RATING = 9.5;
const FEWEST_READABLE = 5;
const TITLES_BETWEEN_RESTS = 256;

export interface ListSurveyInput {
  readonly items: readonly CatalogueTitle[];
  readonly visibleCategories: readonly Category[];
  isVisible(title: CatalogueTitle): boolean;
  /** Whether the viewer can read the name. Other titles appear only where these are too few. */
  isReadable(title: CatalogueTitle): boolean;
  /** 5 or 10. */
  readonly ratingScale: number;
  readonly now: number;
}

export interface ListedCategory {
  readonly category: Category;
  readonly count: number;
  readonly newest: readonly CatalogueTitle[];
}

/** What a list says of its own titles, best first. A title in several languages may occur several times. */
export interface ListSurvey {
  /** Titles for adults are left out, here and everywhere else. */
  readonly count: number;
  readonly newest: readonly CatalogueTitle[];
  /** False when the list has no dates, and the years in the names decide what is new. */
  readonly hasDates: boolean;
  readonly bestRated: readonly CatalogueTitle[];
  readonly inUhd: readonly CatalogueTitle[];
  readonly categories: readonly ListedCategory[];
}

/** Walks the whole list in time slices. */
export async function surveyList(input: ListSurveyInput): Promise<ListSurvey> {
  const { items, visibleCategories, isVisible, isReadable, ratingScale, now } = input;
  const slices = new TimeSlices();
  const forAdults = new Set<string>();
  const tallyOf = new Map<string, { category: Category; count: number; newest: Ranking }>();
  for (const category of visibleCategories) {
    const tally = { category, count: 0, newest: new Ranking(ROW_LENGTH) };
    for (const id of splitCategoryIds(category.id))
      if (isAdultCategory(category.name)) forAdults.add(id);
      else if (!tallyOf.has(id)) tallyOf.set(id, tally);
  }

  const hasDates = items.some((item) => timestampOf(item) > 0);
  const nextYear = new Date(now).getFullYear() + 1;
  const ageOf = (item: CatalogueTitle) => {
    if (hasDates) return timestampOf(item);
    const year = itemYear(item) ?? 0;
    return year > nextYear ? 0 : year;
  };
  const newest = new Ranking(SPARE_LENGTH, isReadable);
  const bestRated = new Ranking(SPARE_LENGTH, isReadable);
  const inUhd = new Ranking(SPARE_LENGTH, isReadable);
  let count = 0;
  for (const [at, item] of items.entries()) {
    if (at % TITLES_BETWEEN_RESTS === 0) await slices.rest();
    const ids = categoryIdsOf(item);
    const isAdult = ('isAdult' in item && item.isAdult) || ids.some((id) => forAdults.has(id));
    if (isAdult || !isVisible(item)) continue;
    count++;
    const age = ageOf(item);
    newest.offer(item, age);
    if (isInUhd(item)) inUhd.offer(item, age);
    const rating = (item.rating ?? 0) * (10 / ratingScale);
    if (rating > 0 && rating <= HIGHEST_CREDIBLE_RATING) bestRated.offer(item, rating);
    for (const tally of new Set(ids.map((id) => tallyOf.get(id)))) {
      if (!tally) continue;
      tally.count++;
      tally.newest.offer(item, age);
    }
  }
  return {
    count,
    newest: newest.titles,
    hasDates,
    bestRated: bestRated.titles,
    inUhd: inUhd.titles,
    categories: [...new Set(tallyOf.values())].map((tally) => ({ ...tally, newest: tally.newest.titles })),
  };
}

const isInUhd = (item: CatalogueTitle) =>
  item.kind !== 'series' && /4K|UHD/i.test(item.versions[0]?.quality ?? '');

/** The same for all entries of a film, whatever their language and quality. */
export const titleKeyOf = (item: CatalogueTitle) =>
  `${titleLookupKey(nameOfTitle(item))} ${itemYear(item) ?? ''}`;

/** Returns a function that finds the entry of the same title which suits the viewer's language best. */
export const bestCopyIn =
  (titles: {
    readonly lookups: { byTitleKey(key: string): readonly CatalogueTitle[] };
    isVisible(title: CatalogueTitle): boolean;
  }) =>
  (title: CatalogueTitle) => {
    const key = titleKeyOf(title);
    return (
      titles.lookups
        .byTitleKey(titleLookupKey(nameOfTitle(title)))
        .find((copy) => titleKeyOf(copy) === key && hasPicture(copy) && titles.isVisible(copy)) ?? title
    );
  };

/**
 * Keeps the titles with the highest scores, those with a picture first. Of equal ones,
 * the first stays in front.
 */
class Ranking {
  readonly #pictured: Ranked[] = [];
  readonly #plain: Ranked[] = [];
  readonly #unreadable: Ranked[] = [];

  constructor(
    private readonly most: number,
    /** May be slow: only titles that would enter are checked. */
    private readonly isReadable: (item: CatalogueTitle) => boolean = () => true,
  ) {}

  get titles() {
    const readable = [...this.#pictured, ...this.#plain];
    const ranked = readable.length < FEWEST_READABLE ? [...readable, ...this.#unreadable] : readable;
    return ranked.slice(0, this.most).map(({ item }) => item);
  }

  offer(item: CatalogueTitle, score: number) {
    const enters = (ranked: readonly Ranked[]) =>
      ranked.length < this.most || score > ranked[ranked.length - 1]!.score;
    if (!enters(this.#pictured)) return;
    const ranked = !this.isReadable(item)
      ? this.#unreadable
      : hasPicture(item)
        ? this.#pictured
        : this.#plain;
    if (!enters(ranked)) return;
    ranked.splice(ranked.findLastIndex((other) => other.score >= score) + 1, 0, { item, score });
    if (ranked.length > this.most) ranked.pop();
  }
}

interface Ranked {
  readonly item: CatalogueTitle;
  readonly score: number;
}
