import { setImmediate as breathe } from 'node:timers/promises';
import { genresNamedIn, isAdultCategory } from '#text/genre_words.ts';
import { HiddenIds } from '#text/hidden_ids.ts';
import { comparableWords, plainCapitals } from '#text/plain_letters.ts';
import { readTitleName, type TitleName } from '#text/title_names.ts';
import type { Kind } from '../film_data/film_records.ts';
import type { ListedTitle, TitleLooks } from '../provider_clients/provider_client.ts';
import { ListHighlights } from './list_highlights.ts';
import {
  areNear,
  type FiledTitle,
  type Filing,
  type HiddenChoice,
  languageOf,
  type OwnTitle,
} from './own_title.ts';
import { PlaylistTitles } from './playlist_titles.ts';

/** Series name their genres in a text, so a hostile list may have a new one for each title. */
const MOST_FILINGS = 20_000;
/** One for each profile of an account. */
const MOST_CHOICES = 8;
const TITLES_AT_ONCE = 1000;
/** Some lists name whole casts. */
const MOST_PEOPLE_LETTERS = 300;
const NONE: readonly never[] = [];

interface Choice {
  /** How many categories and titles were known. */
  readonly categories: number;
  readonly hidden: Readonly<Record<Kind, HiddenIds>>;
  size?: number;
  highlights?: Promise<ListHighlights>;
}

/** The titles of a list that a viewer sees. While the list is being read, those that have come. */
export interface ShownTitles {
  /** The best of them. */
  highlights: () => Promise<ListHighlights>;
  /** All of them, in slices between which the service does its other work. */
  slices: () => AsyncGenerator<readonly OwnTitle[]>;
  /** The titles that are called so, hidden ones included. */
  called: (name: string) => readonly FiledTitle[];
}

/**
 * All titles of a list, with what the list says of them. The home and the wishes choose from those that a viewer
 * sees, unless film data answer.
 */
export class OwnTitles {
  /** The same titles by name and TMDB id. */
  readonly named = new PlaylistTitles();
  readonly #titles: OwnTitle[] = [];
  readonly #adultTitles: OwnTitle[] = [];
  readonly #filings = new Map<string, Filing>();
  /** The years of the entries for adults that are called alike. */
  readonly #adultYears = new Map<OwnTitle['namesakes'], (number | undefined)[]>();
  /** The names of the categories by their ids. */
  readonly #categories = { movie: new Map<string, string>(), tv: new Map<string, string>() };
  readonly #choices = new Map<string, Choice>();

  get size() {
    return this.#titles.length;
  }

  add(listed: ListedTitle) {
    const { streamId, looks } = listed;
    if (!streamId || !looks) return;
    const name = readTitleName(listed.name);
    const title = {
      ...listed,
      streamId,
      filing: this.#filingOf(listed.kind, looks, listed.isAdult),
      year: name.year ?? looks.year,
      edition: `${name.season ?? ''}${name.country ?? ''}`,
      language: languageOf(listed, name),
      rating: looks.rating,
      picture: looks.picture,
      backdrop: looks.backdrop,
      plot: looks.plot,
      people: looks.people && comparableWords(looks.people.slice(0, MOST_PEOPLE_LETTERS)),
    };
    this.#keep(title, name);
  }

  /** Takes over the titles of a list that did not come this time. */
  async addFormer(former: OwnTitles, kind: Kind) {
    for (const [id, name] of former.#categories[kind]) this.#categories[kind].set(id, name);
    const titles = [...former.#titles, ...former.#adultTitles].filter((title) => title.kind === kind);
    for (let from = 0; from < titles.length; from += TITLES_AT_ONCE) {
      for (const title of titles.slice(from, from + TITLES_AT_ONCE))
        this.#keep(title, readTitleName(title.name));
      await breathe();
    }
  }

  #keep(facts: Omit<OwnTitle, 'namesakes'>, name: TitleName) {
    // Spelled out, because an object made with a spread takes four times the memory.
    const title = {
      kind: facts.kind,
      name: facts.name,
      streamId: facts.streamId,
      tmdbId: facts.tmdbId,
      extension: facts.extension,
      categoryLanguage: facts.categoryLanguage,
      added: facts.added,
      address: facts.address,
      filing: facts.filing,
      namesakes: NONE as OwnTitle['namesakes'],
      year: facts.year,
      edition: facts.edition,
      language: facts.language,
      rating: facts.rating,
      picture: facts.picture,
      backdrop: facts.backdrop,
      plot: facts.plot,
      people: facts.people,
    };
    title.namesakes = this.named.add(title, name);
    if (!title.filing.isAdult) return void this.#titles.push(title);
    this.#adultTitles.push(title);
    this.#adultYears.set(title.namesakes, [...(this.#adultYears.get(title.namesakes) ?? []), title.year]);
  }

  /** The categories of a list, also those without titles: the viewer may have hidden one that is empty by now. */
  addCategories(kind: Kind, categories: readonly { id: string; name: string }[]) {
    for (const { id, name } of categories) if (name) this.#categories[kind].set(id, name);
  }

  /** What a viewer does not see who has hidden these categories. */
  hiddenBy(chosen: HiddenChoice) {
    return this.#choiceOf(chosen).hidden;
  }

  /** What remains when some categories are hidden. */
  shownTo(chosen: HiddenChoice): ShownTitles {
    return {
      highlights: () => this.#highlights(chosen),
      slices: () => this.#slices(this.hiddenBy(chosen)),
      called: (name) => this.named.called(name),
    };
  }

  #highlights(chosen: HiddenChoice) {
    const choice = this.#choiceOf(chosen);
    if (choice.size !== this.size || !choice.highlights) {
      choice.size = this.size;
      choice.highlights = this.#choose(choice.hidden);
    }
    return choice.highlights;
  }

  #choiceOf(chosen: HiddenChoice) {
    const { movie, tv } = this.#categories;
    const key = JSON.stringify([chosen.movie, chosen.tv]);
    const known = this.#choices.get(key);
    const categories = movie.size + tv.size;
    const hiddenOf = (kind: Kind) => {
      const named = Array.from(this.#categories[kind], ([id, name]) => ({ id, name }));
      return HiddenIds.inList(chosen[kind], named);
    };
    const choice: Choice =
      known?.categories === categories
        ? known
        : { categories, hidden: { movie: hiddenOf('movie'), tv: hiddenOf('tv') } };
    this.#choices.delete(key);
    this.#choices.set(key, choice);
    if (this.#choices.size > MOST_CHOICES) this.#choices.delete(this.#choices.keys().next().value!);
    return choice;
  }

  async #choose(hidden: Choice['hidden']) {
    const highlights = new ListHighlights();
    for await (const titles of this.#slices(hidden)) for (const title of titles) highlights.add(title);
    return highlights;
  }

  async *#slices(hidden: Choice['hidden']) {
    const isHidden = ({ kind, filing }: OwnTitle) => hidden[kind].hides(filing.categoryIds);
    for (let from = 0; from < this.#titles.length; from += TITLES_AT_ONCE) {
      const titles = this.#titles.slice(from, from + TITLES_AT_ONCE);
      yield titles.filter((title) => !isHidden(title) && !this.#isForAdults(title));
      await breathe();
    }
  }

  /** Providers also list titles for adults among the others. */
  #isForAdults({ namesakes, year }: OwnTitle) {
    return this.#adultYears.get(namesakes)?.some((other) => areNear(year, other)) ?? false;
  }

  #filingOf(kind: Kind, { categories, categoryIds, genre = '' }: TitleLooks, isAdult = false): Filing {
    const key = [kind, isAdult, ...categoryIds, ...categories, genre].join('|');
    const known = this.#filings.get(key);
    if (known) return known;
    this.addCategories(
      kind,
      categoryIds.map((id, at) => ({ id, name: categories[at] ?? '' })),
    );
    const filing = {
      categoryIds,
      text: comparableWords(plainCapitals([...categories, genre].join(' | '))),
      genres: [...new Set([...categories, genre].flatMap(genresNamedIn))],
      isAdult: isAdult || categories.some(isAdultCategory),
    };
    if (this.#filings.size < MOST_FILINGS) this.#filings.set(key, filing);
    return filing;
  }
}
