import { airedSeasons, episodeDate, type Title } from '../../world.ts';
import { type Category, filmCategories, MORE_ADULT_FILMS, seriesCategories } from './categories.ts';
import { exchanged, exchangedCategory } from './exchanged_numbers.ts';
import { type FilmStream, filmStream, filmStreams } from './films.ts';
import { type ListedNames, listedSeries, namedChannel, namedFilm } from './listed_names.ts';
import { bestStreamOf, type LiveStream, liveCategories, liveStream, liveStreams } from './live.ts';
import {
  EPISODE_NUMBERS,
  type Episode,
  episodeAt,
  episodesOf,
  type SeriesEntry,
  seriesEntries,
  seriesEntry,
} from './series.ts';

const LIVE_SHARE = 0.12;
const FILM_SHARE = 0.55;
/** The share of invented titles that are released. The rest are upcoming. */
const RELEASED_SHARE = 0.87;
const STREAMS_PER_CHANNEL = 4;
const EPISODES_PER_SERIES = 26.4;

const FIRST_FILM_ID = 1_000_000;
const FIRST_EPISODE_ID = 2_000_000;
const RENUMBERED_BY = 10_000_000;

/**
 * The provider's catalogue. Each entry is computed from its number, so a large catalogue costs nothing
 * until the whole list is read.
 */
export class Catalogue {
  readonly #channels: number;
  readonly #films: number;
  readonly #series: number;
  readonly #names: ListedNames | undefined;
  readonly #language: string | undefined;
  #shift = 0;
  #areExchanged = false;
  #hasMoreCategories = false;

  /**
   * `entries` is the approximate number of streams in the M3U list. With `titleEntries` it
   * has fewer films and series. Channels in `language` come first.
   */
  constructor(entries: number, titleEntries = entries, names?: ListedNames, language?: string) {
    this.#names = names;
    this.#language = language;
    this.#channels = Math.ceil((entries * LIVE_SHARE) / STREAMS_PER_CHANNEL);
    this.#films = Math.round((titleEntries * FILM_SHARE) / RELEASED_SHARE);
    this.#series = Math.round(
      (titleEntries * (1 - LIVE_SHARE - FILM_SHARE)) / EPISODES_PER_SERIES / RELEASED_SHARE,
    );
  }

  /**
   * Gives all streams ids that nothing had before, as when a provider moves to another server. With "exchange", half
   * of the channels, titles and categories get the id of a neighbour, and the others keep theirs.
   */
  renumber(how: 'anew' | 'exchange' = 'anew') {
    if (how === 'anew') this.#shift += RENUMBERED_BY;
    else this.#areExchanged = !this.#areExchanged;
  }

  /** Adds a category that means the same as an older one, whose films partly move there. */
  addCategory() {
    this.#hasMoreCategories = true;
  }

  get liveCategories() {
    return this.#withIds(liveCategories(this.#language));
  }

  get filmCategories() {
    return this.#withIds(
      filmCategories.filter(({ id }) => id !== MORE_ADULT_FILMS || this.#hasMoreCategories),
    );
  }

  get seriesCategories() {
    return this.#withIds(seriesCategories);
  }

  /** Differs once the same request brings something else. */
  get version() {
    return `${this.#shift} ${this.#areExchanged} ${this.#hasMoreCategories}`;
  }

  /** The offset of all current stream ids. */
  get firstId() {
    return this.#shift;
  }

  get hasRealNames() {
    return this.#names !== undefined;
  }

  *live(categoryId?: number) {
    const category = categoryId === undefined ? undefined : this.#categoryId(categoryId);
    for (const stream of liveStreams(this.#channels, this.#language, category)) yield this.#listed(stream);
  }
  *films() {
    if (this.#names)
      for (const number of this.#names.films.keys()) yield this.#inCategory(namedFilm(this.#names, number)!);
    else for (const stream of filmStreams(this.#films)) yield this.#inCategory(stream);
  }
  *series() {
    for (const entry of seriesEntries(this.#series)) yield this.#withPictures(entry);
  }
  *episodes() {
    for (const entry of this.series()) yield* episodesOf(entry);
  }

  liveId = (stream: LiveStream) => this.#shift + this.#liveNumber(stream.number);
  channelId = (index: number) =>
    index < this.#channels ? this.#shift + this.#liveNumber(bestStreamOf(index, this.#language)) : null;
  filmId = (stream: FilmStream) => this.#shift + FIRST_FILM_ID + this.#number(stream.number);
  seriesId = (entry: { number: number }) => this.#shift + this.#number(entry.number) + 1;
  episodeId = (episode: Episode) => this.#shift + FIRST_EPISODE_ID + this.#episodeNumber(episode.number);

  liveById(id: number) {
    const stream = liveStream(this.#channels, this.#language, this.#liveNumber(id - this.#shift));
    return stream && this.#listed(stream);
  }
  filmById(id: number) {
    const number = this.#number(id - this.#shift - FIRST_FILM_ID);
    const stream = this.#names ? namedFilm(this.#names, number) : filmStream(this.#films, number);
    return stream && this.#inCategory(stream);
  }
  seriesById(id: number) {
    const entry = seriesEntry(this.#series, this.#number(id - this.#shift - 1));
    return entry && this.#withPictures(entry);
  }
  episodeById = (id: number) =>
    episodeAt(this.#series, this.#episodeNumber(id - this.#shift - FIRST_EPISODE_ID));

  #number = (number: number) => (this.#areExchanged ? exchanged(number) : number);
  /** The streams of a channel stay together. */
  #liveNumber = (number: number) => this.#numberWithin(STREAMS_PER_CHANNEL, number - 1) + 1;
  #episodeNumber = (number: number) => this.#numberWithin(EPISODE_NUMBERS, number);
  #numberWithin = (size: number, number: number) =>
    this.#number(Math.floor(number / size)) * size + (number % size);
  #categoryId = (id: number) => (this.#areExchanged ? exchangedCategory(id) : id);

  #withIds(categories: readonly Category[]) {
    return categories.map(({ id, name }) => ({ id: this.#categoryId(id), name }));
  }

  #listed(stream: LiveStream): LiveStream {
    const named = this.#names ? namedChannel(this.#names, stream) : stream;
    return { ...named, categoryId: this.#categoryId(stream.categoryId) };
  }

  #withPictures(entry: SeriesEntry): SeriesEntry {
    const listed = this.#names ? listedSeries(entry) : entry;
    return { ...listed, categoryId: this.#categoryId(entry.categoryId) };
  }

  #inCategory(stream: FilmStream): FilmStream {
    const hasMoved = this.#hasMoreCategories && stream.isAdult && stream.number % 2 === 0;
    return {
      ...stream,
      categoryIds: hasMoved ? [MORE_ADULT_FILMS] : stream.categoryIds.map(this.#categoryId),
    };
  }
}

/**
 * Returns when the provider added a title, in Unix seconds. It is never before the release or in the future.
 */
export function addedAt(title: Title) {
  const released = Date.parse(title.releaseDate) / 1000;
  const opened = Date.UTC(2022, 0, 1) / 1000 + (title.index % 1500) * 86_400;
  const latest = Math.floor(Date.now() / 1000) - 3600;
  // Most titles arrive some days after their release.
  const delayed = released + (title.index % 29) * 86_400;
  return Math.min(Math.max(delayed < latest ? delayed : released, opened), latest);
}

/** Episodes come with the series, or on the day on which they air. */
export const episodeAddedAt = (title: Title, season: number, episode: number) =>
  Math.max(addedAt(title), Date.parse(episodeDate(title, season, episode)) / 1000);

/** When the newest episode was added, in Unix seconds. */
export function changedAt(series: Title) {
  const aired = airedSeasons(series);
  return episodeAddedAt(series, aired.length, aired.at(-1)!);
}
