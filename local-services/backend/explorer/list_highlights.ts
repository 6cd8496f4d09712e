import { genresNamedIn, isAdultCategory } from '#text/genre_words.ts';
import { foldedName } from '#text/identify_title.ts';
import { shownName, type TitleName } from '#text/title_names.ts';
import { DAY_MS } from '../../durations.ts';
import type { Kind } from '../film_data/film_records.ts';
import type { ListedTitle, TitleLooks } from '../provider_clients/provider_client.ts';

/** A title of a playlist without film data, with what the playlist itself says of it. */
export interface Highlight {
  kind: Kind;
  /** Equal for all versions of a title, and for its namesakes of other years. */
  key: string;
  streamId: string;
  /** Without the marks of the provider. */
  title: string;
  year: number | undefined;
  /** Out of 10. */
  rating: number | undefined;
  picture: string | undefined;
  backdrop: string | undefined;
  plot: string | undefined;
  /** TMDB's ids, for films as for series. */
  genres: readonly number[];
  categoryIds: readonly string[];
  quality: string | undefined;
  /**
   * "other" for all that the application does not speak. Empty for the original one, or
   * when the provider names none.
   */
  language: string;
}

/**
 * "newest" only has titles with a picture. On the others the best rated come first,
 * and the latest among equals.
 */
export type ShelfName = 'newest' | 'best' | `genre ${number}` | `decade ${number}`;
interface Placed {
  score: number;
  title: Highlight;
}

const MOST_ON_SHELF = 40;
/** TMDB's averages of well-known titles end here. Those above have a handful of votes. */
const BEST_RATING = 9;
/** In points of the rating. */
const VERSION_WORTH = 0.8;
const MOST_VERSIONS = 4;
/** Categories repeat, but a hostile list may have a new one for each title. */
const MOST_CATEGORIES = 5000;
/** The application's languages. Others are all alike to its viewers. */
const LANGUAGES = new Set(['en', 'fr', 'es', 'pt', 'br', 'ar']);
const NEUTRAL = new Set(['multi', 'vo', 'vostfr']);

/**
 * The few titles of a long list that the home and the wishes choose from. They are picked while the list is
 * read, so that nobody has to hold its pictures and descriptions.
 */
export class ListHighlights {
  /** By kind, language and name. */
  #shelves = new Map<string, Placed[]>();
  #isHidden: (title: Highlight) => boolean = () => false;
  readonly #categories = new Map<string, { isAdult: boolean; genres: readonly number[] }>();
  readonly #now = Date.now();

  get isEmpty() {
    return this.#shelves.size === 0;
  }

  /** `versions` is how many entries of that name have come so far. */
  add(listed: ListedTitle, name: TitleName, versions = 1) {
    const { kind, streamId, looks } = listed;
    if (!streamId || !looks) return;
    const categories = looks.categories.map((category) => this.#read(category));
    if (categories.some(({ isAdult }) => isAdult)) return;
    const genres = [...categories, ...(looks.genre ? [this.#read(looks.genre)] : [])].flatMap(
      (category) => category.genres,
    );
    const year = name.year ?? looks.year;
    const language = languageOf(listed, name);
    const { newness, quality } = this.#scores(listed, versions, year);
    // Most titles of a long list never come as far as being described.
    let title: Highlight | undefined;
    const place = (shelf: ShelfName, score: number) => {
      const id = idOf(shelf, kind, language);
      const titles = this.#shelves.get(id) ?? [];
      if (titles.length === MOST_ON_SHELF && score <= titles.at(-1)!.score) return;
      this.#shelves.set(id, titles);
      title ??= describe(kind, streamId, name, year, looks, genres, language);
      putInOrder(titles, { title, score });
    };
    if (looks.picture) place('newest', newness);
    place('best', quality);
    if (year) place(`decade ${year - (year % 10)}`, quality);
    for (const genre of new Set(genres)) place(`genre ${genre}`, quality);
  }

  /** The same without the categories that a viewer has hidden. */
  without(hidden: Readonly<Record<Kind, readonly string[]>>) {
    const visible = new ListHighlights();
    visible.#shelves = this.#shelves;
    visible.#isHidden = ({ kind, categoryIds }) =>
      categoryIds.length > 0 && categoryIds.every((id) => hidden[kind].includes(id));
    return visible;
  }

  /**
   * A shelf in its order. Titles in the viewer's language, such as "pt", or in none come before all others.
   */
  titles(shelf: ShelfName, kinds: readonly Kind[], viewerLanguage: string): Highlight[] {
    const own = languagesFor(viewerLanguage);
    const others = [...LANGUAGES, 'other'].filter((language) => !own.includes(language));
    const placed = (languages: readonly string[]) =>
      kinds
        .flatMap((kind) =>
          languages.flatMap((language) => this.#shelves.get(idOf(shelf, kind, language)) ?? []),
        )
        .sort((a, b) => b.score - a.score);
    const all = [...placed(own), ...placed(others)].map(({ title }) => title);
    return withoutTwins(all.filter((title) => !this.#isHidden(title)));
  }

  #scores({ added = 0, looks }: ListedTitle, versions: number, year = 0) {
    const rating = looks?.rating && looks.rating <= BEST_RATING ? looks.rating : 0;
    const released = year <= new Date(this.#now).getFullYear() + 1 ? year : 0;
    const day = added * 1000 < this.#now + DAY_MS ? Math.floor((added * 1000) / DAY_MS) : 0;
    return {
      // Providers add dozens of titles a day, many of them old. M3U lists name no day at all.
      newness: 1e5 * day + 10 * released + rating,
      // Providers list well-known titles in several languages and qualities.
      quality: 1e4 * (rating && rating + VERSION_WORTH * (Math.min(versions, MOST_VERSIONS) - 1)) + released,
    };
  }

  #read(text: string) {
    const known = this.#categories.get(text);
    if (known) return known;
    const category = { isAdult: isAdultCategory(text), genres: genresNamedIn(text) };
    if (this.#categories.size < MOST_CATEGORIES) this.#categories.set(text, category);
    return category;
  }
}

/** Those of the titles that a viewer finds first. */
export const languagesFor = (viewer: string) => ['', viewer, ...(viewer === 'pt' ? ['br'] : [])];

const idOf = (shelf: ShelfName, kind: Kind, language: string) => `${kind} ${language} ${shelf}`;

/** Empty when the provider names no language, or only the original one. */
function languageOf({ categoryLanguage }: ListedTitle, { languages }: TitleName) {
  const named = languages.length > 0 ? languages : categoryLanguage ? [categoryLanguage] : [];
  const isNeutral = named.every((language) => NEUTRAL.has(language));
  return named.find((language) => LANGUAGES.has(language)) ?? (isNeutral ? '' : 'other');
}

const describe = (
  kind: Kind,
  streamId: string,
  name: TitleName,
  year: number | undefined,
  { rating, picture, backdrop, plot, categoryIds }: TitleLooks,
  genres: readonly number[],
  language: string,
): Highlight => ({
  kind,
  key: foldedName(name.title),
  streamId,
  title: shownName(name),
  year,
  rating,
  picture,
  backdrop,
  plot,
  genres: [...new Set(genres)],
  categoryIds,
  quality: name.quality ?? undefined,
  language,
});

/** Whether two entries are versions of one title, which a screen shows once. */
export const areTwins = (one: Highlight, other: Highlight) =>
  one.key === other.key &&
  one.kind === other.kind &&
  (!one.year || !other.year || Math.abs(one.year - other.year) <= 1);

/** Leaves out what has come before, or is in `others`. */
export const withoutTwins = (titles: readonly Highlight[], others: readonly Highlight[] = []) =>
  titles.filter((one, at) => ![...others, ...titles.slice(0, at)].some((other) => areTwins(one, other)));

function putInOrder(titles: Placed[], added: Placed) {
  const twin = titles.findIndex(({ title }) => areTwins(title, added.title));
  if (twin >= 0 && titles[twin]!.score >= added.score) return;
  if (twin >= 0) titles.splice(twin, 1);
  const next = titles.findIndex(({ score }) => score < added.score);
  titles.splice(next < 0 ? titles.length : next, 0, added);
  if (titles.length > MOST_ON_SHELF) titles.pop();
}
