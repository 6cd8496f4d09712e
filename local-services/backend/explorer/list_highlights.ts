import { groupTitles } from '#text/same_title.ts';
import { DAY_MS } from '../../durations.ts';
import type { Kind } from '../film_data/film_records.ts';
import { ALL_LANGUAGES, areTwins, languagesFor, type OwnTitle } from './own_title.ts';

/** On all of them, titles with a picture come first. On "newest" the date decides next, on the others the rating. */
export type ShelfName = 'newest' | 'best' | `genre ${number}` | `decade ${number}`;
export interface Placed {
  title: OwnTitle;
  score: number;
  /** In the list. */
  place: number;
}

const MOST_ON_SHELF = 40;
/** TMDB's averages of well-known titles end here. Those above have a handful of votes. */
const BEST_RATING = 9;
/** In points of the rating. */
const VERSION_WORTH = 0.8;
const MOST_VERSIONS = 4;
const PICTURE_WORTH = 1e12;

/** The few titles of a long list that the home chooses from. */
export class ListHighlights {
  /** By kind, language and name. */
  readonly #shelves = new Map<string, Placed[]>();
  readonly #now = Date.now();
  #count = 0;

  /** Comes for all titles in the order of the list, but not for those that the viewer does not see. */
  add(title: OwnTitle) {
    const { kind, language, year, filing } = title;
    const { newness, quality } = this.#scores(title);
    const place = this.#count++;
    const put = (shelf: ShelfName, score: number) => {
      const id = idOf(shelf, kind, language);
      const titles = this.#shelves.get(id);
      if (!titles) this.#shelves.set(id, [{ title, score, place }]);
      else putInOrder(titles, { title, score, place }, MOST_ON_SHELF);
    };
    put('newest', newness);
    put('best', quality);
    if (year) put(`decade ${year - (year % 10)}`, quality);
    for (const genre of filing.genres) put(`genre ${genre}`, quality);
  }

  /**
   * A shelf in its order. Titles in the viewer's language, such as "pt", or in none come before all others
   * that have a picture, too.
   */
  titles(shelf: ShelfName, kinds: readonly Kind[], viewerLanguage: string): OwnTitle[] {
    const own = languagesFor(viewerLanguage);
    const rank = ({ title: { picture, language } }: Placed) =>
      2 * Number(!picture) + Number(!own.includes(language));
    const placed = kinds.flatMap((kind) =>
      ALL_LANGUAGES.flatMap((language) => this.#shelves.get(idOf(shelf, kind, language)) ?? []),
    );
    placed.sort((a, b) => rank(a) - rank(b) || b.score - a.score || a.place - b.place);
    return groupTitles(placed.map(({ title }) => title)).map((entries) => entryFor(entries, own));
  }

  #scores(title: OwnTitle) {
    const { added = 0, picture } = title;
    const { rating, worth, released } = qualityOf(title, new Date(this.#now).getFullYear());
    const day = added * 1000 < this.#now + DAY_MS ? Math.floor((added * 1000) / DAY_MS) : 0;
    const shown = picture ? PICTURE_WORTH : 0;
    return {
      // Providers add dozens of titles a day, many of them old. M3U lists name no day at all.
      newness: shown + 1e5 * day + 10 * released + rating,
      quality: shown + 1e4 * worth + released,
    };
  }
}

/** The entry in the viewer's language, if need be with the picture of the first one. */
function entryFor(entries: readonly OwnTitle[], own: readonly string[]): OwnTitle {
  const first = entries[0]!;
  const entry = entries.find(({ language }) => own.includes(language)) ?? first;
  const { picture, backdrop } = first;
  return entry.picture || !picture ? entry : { ...entry, picture, backdrop: entry.backdrop ?? backdrop };
}

/** How good a title seems to be, in points of the rating, and its year unless it is a mistake. */
export function qualityOf({ rating: stars = 0, year = 0, namesakes }: OwnTitle, thisYear: number) {
  const rating = stars <= BEST_RATING ? stars : 0;
  // Providers list well-known titles in several languages and qualities.
  const versions = VERSION_WORTH * (Math.min(namesakes.length, MOST_VERSIONS) - 1);
  return { rating, worth: rating && rating + versions, released: year <= thisYear + 1 ? year : 0 };
}

const idOf = (shelf: ShelfName, kind: Kind, language: string) => `${kind} ${language} ${shelf}`;

/** Adds a title to the best ones, unless there are `most` better ones or a better version of it. */
export function putInOrder(titles: Placed[], added: Placed, most: number) {
  if (titles.length >= most && added.score <= titles.at(-1)!.score) return;
  const twin = titles.findIndex(({ title }) => areTwins(title, added.title));
  if (twin >= 0 && titles[twin]!.score >= added.score) return;
  if (twin >= 0) titles.splice(twin, 1);
  const next = titles.findIndex(({ score }) => score < added.score);
  titles.splice(next < 0 ? titles.length : next, 0, added);
  if (titles.length > most) titles.pop();
}
