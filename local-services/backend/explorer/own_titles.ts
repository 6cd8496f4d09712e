import { setImmediate as breathe } from 'node:timers/promises';
import { genresNamedIn, isAdultCategory } from '#text/genre_words.ts';
import { readTitleName } from '#text/title_names.ts';
import type { ListedTitle, TitleLooks } from '../provider_clients/provider_client.ts';
import { ListHighlights } from './list_highlights.ts';
import { areNear, type Filing, type HiddenIds, languageOf, type OwnTitle } from './own_title.ts';
import { PlaylistTitles } from './playlist_titles.ts';

/** Series name their genres in a text, so a hostile list may have a new one for each title. */
const MOST_FILINGS = 20_000;
/** One for each profile of an account. */
const MOST_CHOICES = 8;
const TITLES_AT_ONCE = 2000;
const NONE: readonly never[] = [];

/**
 * All titles of a list, with what the list says of them. The home and the wishes choose from those that a viewer
 * sees, unless film data answer.
 */
export class OwnTitles {
  /** The same titles by name and TMDB id. */
  readonly named = new PlaylistTitles();
  readonly #titles: OwnTitle[] = [];
  readonly #filings = new Map<string, Filing>();
  /** The years of the entries for adults that are called alike. */
  readonly #adultYears = new Map<OwnTitle['namesakes'], (number | undefined)[]>();
  readonly #choices = new Map<string, { size: number; highlights: Promise<ListHighlights> }>();

  get size() {
    return this.#titles.length;
  }

  add(listed: ListedTitle) {
    const { streamId, looks } = listed;
    if (!streamId || !looks) return;
    const name = readTitleName(listed.name);
    // Spelled out, because an object made with a spread takes four times the memory.
    const title = {
      kind: listed.kind,
      name: listed.name,
      streamId,
      tmdbId: listed.tmdbId,
      extension: listed.extension,
      categoryLanguage: listed.categoryLanguage,
      added: listed.added,
      address: listed.address,
      filing: this.#filingOf(looks, listed.isAdult),
      namesakes: NONE as OwnTitle['namesakes'],
      year: name.year ?? looks.year,
      edition: `${name.season ?? ''}${name.country ?? ''}`,
      language: languageOf(listed, name),
      rating: looks.rating,
      picture: looks.picture,
      backdrop: looks.backdrop,
      plot: looks.plot,
    };
    title.namesakes = this.named.add(title, name);
    if (!title.filing.isAdult) this.#titles.push(title);
    else
      this.#adultYears.set(title.namesakes, [...(this.#adultYears.get(title.namesakes) ?? []), title.year]);
  }

  /** The best of what remains when some categories are hidden. While the list is being read, so far. */
  highlights(hidden: HiddenIds) {
    const key = JSON.stringify([hidden.movie, hidden.tv].map((ids) => [...ids].sort()));
    const known = this.#choices.get(key);
    if (known?.size === this.size) return known.highlights;
    const highlights = this.#choose({ movie: new Set(hidden.movie), tv: new Set(hidden.tv) });
    this.#choices.delete(key);
    this.#choices.set(key, { size: this.size, highlights });
    if (this.#choices.size > MOST_CHOICES) this.#choices.delete(this.#choices.keys().next().value!);
    return highlights;
  }

  async #choose(hidden: Readonly<Record<OwnTitle['kind'], ReadonlySet<string>>>) {
    const highlights = new ListHighlights(this.named);
    const isHidden = ({ kind, filing: { categoryIds } }: OwnTitle) =>
      categoryIds.length > 0 && categoryIds.every((id) => hidden[kind].has(id));
    for (let from = 0; from < this.#titles.length; from += TITLES_AT_ONCE) {
      for (const title of this.#titles.slice(from, from + TITLES_AT_ONCE))
        if (!isHidden(title) && !this.#isForAdults(title)) highlights.add(title);
      await breathe();
    }
    return highlights;
  }

  /** Providers also list titles for adults among the others. */
  #isForAdults({ namesakes, year }: OwnTitle) {
    return this.#adultYears.get(namesakes)?.some((other) => areNear(year, other)) ?? false;
  }

  #filingOf({ categories, categoryIds, genre = '' }: TitleLooks, isAdult = false): Filing {
    const key = [isAdult, ...categoryIds, ...categories, genre].join('|');
    const known = this.#filings.get(key);
    if (known) return known;
    const filing = {
      categoryIds,
      genres: [...new Set([...categories, genre].flatMap(genresNamedIn))],
      isAdult: isAdult || categories.some(isAdultCategory),
    };
    if (this.#filings.size < MOST_FILINGS) this.#filings.set(key, filing);
    return filing;
  }
}
