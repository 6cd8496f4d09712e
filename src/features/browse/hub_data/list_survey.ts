import type { TimeSlices } from '#core/time_slices.ts';
import { type CatalogueTitle, itemYear, ROW_LENGTH } from '#features/catalogue';
import type { Category } from '#provider/catalogue/records.ts';
import { categoryLanguage, saysOnlyNew } from '#text/category_names.ts';
import { isAdultCategory } from '#text/genre_words.ts';
import { languageRank, UNKNOWN_LANGUAGE } from '#text/language_rank.ts';
import { isInUhd } from '../data/film_rows.ts';
import { timestampOf } from '../data/title_orders.ts';
import { isPictured } from '../data/title_rows.ts';
import { Highest } from './highest.ts';
import type { HubTitles } from './hub.ts';
import { addPlatformCategories, type PlatformEntries } from './platform_entries.ts';

/**
 * Rows leave out what stands in the rows above, and entries that have turned out to be one title, so there
 * have to be more than fit one.
 */
const SPARE_LENGTH = 10 * ROW_LENGTH;
const FEWEST_IN_CATEGORY = 3;
/** Some are left out, because the rows above have their titles. */
const MOST_CATEGORIES = 15;
/** No well-known film is rated higher. A 10 comes from one or two votes. */
const HIGHEST_CREDIBLE_RATING = 9.5;
const FEWEST_READABLE = 5;

export interface ListSurveyInput {
  readonly titles: HubTitles;
  readonly language: string;
  readonly ratingScale: 5 | 10;
  readonly slices: TimeSlices;
}

export interface ListedCategory {
  readonly category: Category;
  /** Null while it is not known. */
  readonly count: number | null;
  readonly newest: readonly CatalogueTitle[];
}

/** What a list says of its own titles, best first. */
export interface ListSurvey extends PlatformEntries {
  /** Titles for adults are left out, here and everywhere else. */
  readonly count: number;
  readonly newest: readonly CatalogueTitle[];
  /** False when the list has no dates, and the years in the names decide what is new. */
  readonly hasDates: boolean;
  readonly bestRated: readonly CatalogueTitle[];
  readonly inUhd: readonly CatalogueTitle[];
  /** Those in a language that the viewer does not read come last. */
  readonly categories: readonly ListedCategory[];
}

/** Walks the whole list in time slices. */
export async function surveyList(input: ListSurveyInput): Promise<ListSurvey> {
  const { titles, ratingScale, slices } = input;
  const newest = new Ranking(titles, titles.isReadable);
  const bestRated = new Ranking(titles, titles.isReadable);
  const inUhd = new Ranking(titles, titles.isReadable);
  let count = 0;
  let hasDates = false;
  await slices.forEach(titles.tiles(), (title) => {
    if (titles.isForAdults(title)) return;
    count++;
    const age = ageOf(title);
    hasDates ||= timestampOf(title) > 0;
    newest.offer(title, age);
    if (title.kind === 'movie' && isInUhd(title)) inUhd.offer(title, age);
    const rating = (title.rating ?? 0) * (10 / ratingScale);
    if (rating > 0 && rating <= HIGHEST_CREDIBLE_RATING) bestRated.offer(title, rating);
  });

  const categories: ListedCategory[] = [];
  for (const { category, listed } of await mainCategories(input)) {
    const ranking = new Ranking(titles);
    await slices.forEach(listed, (title) => {
      if (!titles.isForAdults(title)) ranking.offer(title, ageOf(title));
    });
    categories.push({ category, count: titles.titleCount(category.id), newest: ranking.titles });
  }
  return {
    ...(await addPlatformCategories(titles, slices)),
    count,
    newest: newest.titles,
    hasDates,
    bestRated: bestRated.titles,
    inUhd: inUhd.titles,
    categories,
  };
}

/** The largest categories of a list that is known whole, or else the first ones. */
async function mainCategories({ titles, language, slices }: ListSurveyInput) {
  const found: { category: Category; listed: readonly CatalogueTitle[]; isForeign: boolean }[] = [];
  for (const category of titles.visibleCategories()) {
    await slices.rest();
    const listed = titles.tiles(category.id);
    if (listed.length < FEWEST_IN_CATEGORY || isAdultCategory(category.name) || saysOnlyNew(category.name))
      continue;
    const rank = languageRank({ name: '', categoryLanguage: categoryLanguage(category) }, language);
    found.push({ category, listed, isForeign: rank > UNKNOWN_LANGUAGE });
  }
  // On a portal, a category would move to the top as soon as the viewer has opened it.
  if (titles.isComplete) found.sort((a, b) => b.listed.length - a.listed.length);
  return found.sort((a, b) => Number(a.isForeign) - Number(b.isForeign)).slice(0, MOST_CATEGORIES);
}

/** Titles without a date come after the others, those of the latest year first. */
function ageOf(title: CatalogueTitle) {
  const year = timestampOf(title) ? 0 : (itemYear(title) ?? 0);
  return timestampOf(title) || (year > new Date().getFullYear() + 1 ? 0 : year);
}

/** Keeps the titles with the highest scores, those with a picture first. */
class Ranking {
  readonly #pictured = new Highest<CatalogueTitle>(SPARE_LENGTH);
  readonly #plain = new Highest<CatalogueTitle>(SPARE_LENGTH);
  readonly #unreadable = new Highest<CatalogueTitle>(SPARE_LENGTH);

  /** `isReadable` may be slow: only titles that would enter are checked. */
  constructor(
    private readonly list: HubTitles,
    private readonly isReadable: (title: CatalogueTitle) => boolean = () => true,
  ) {}

  get titles() {
    const readable = [...this.#pictured.items, ...this.#plain.items];
    const ranked = readable.length < FEWEST_READABLE ? [...readable, ...this.#unreadable.items] : readable;
    return ranked.slice(0, SPARE_LENGTH);
  }

  offer(title: CatalogueTitle, score: number) {
    if (!this.#pictured.admits(score)) return;
    const ranked = !this.isReadable(title)
      ? this.#unreadable
      : isPictured(this.list, title)
        ? this.#pictured
        : this.#plain;
    ranked.add(title, score);
  }
}
