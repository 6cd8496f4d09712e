import { airedSeasons, episodeDate, type Title } from '../../world.ts';
import { filmCategories, MORE_ADULT_FILMS } from './categories.ts';
import { type FilmStream, filmStream, filmStreams } from './films.ts';
import { type ListedNames, listedSeries, namedChannel, namedFilm } from './listed_names.ts';
import { bestStreamOf, type LiveStream, liveCategories, liveStream, liveStreams } from './live.ts';
import {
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

  /** Gives all streams new ids, as when a provider moves to another server. */
  renumber() {
    this.#shift += RENUMBERED_BY;
  }

  /** Adds a category that means the same as an older one, whose films partly move there. */
  addCategory() {
    this.#hasMoreCategories = true;
  }

  get liveCategories() {
    return liveCategories(this.#language);
  }

  get filmCategories() {
    return filmCategories.filter(({ id }) => id !== MORE_ADULT_FILMS || this.#hasMoreCategories);
  }

  /** Differs once the same request brings something else. */
  get version() {
    return `${this.#shift} ${this.#hasMoreCategories}`;
  }

  /** The offset of all current stream ids. */
  get firstId() {
    return this.#shift;
  }

  get hasRealNames() {
    return this.#names !== undefined;
  }

  *live(categoryId?: number) {
    for (const stream of liveStreams(this.#channels, this.#language, categoryId))
      yield this.#withName(stream);
  }
  *films() {
    if (this.#names) for (const number of this.#names.films.keys()) yield namedFilm(this.#names, number)!;
    else for (const stream of filmStreams(this.#films)) yield this.#inCategory(stream);
  }
  *series() {
    for (const entry of seriesEntries(this.#series)) yield this.#withPictures(entry);
  }
  *episodes() {
    for (const entry of this.series()) yield* episodesOf(entry);
  }

  liveId = (stream: LiveStream) => this.#shift + stream.number;
  channelId = (index: number) =>
    index < this.#channels ? this.#shift + bestStreamOf(index, this.#language) : null;
  filmId = (stream: FilmStream) => this.#shift + FIRST_FILM_ID + stream.number;
  seriesId = (entry: { number: number }) => this.#shift + entry.number + 1;
  episodeId = (episode: Episode) => this.#shift + FIRST_EPISODE_ID + episode.number;

  liveById(id: number) {
    const stream = liveStream(this.#channels, this.#language, id - this.#shift);
    return stream && this.#withName(stream);
  }
  filmById(id: number) {
    const number = id - this.#shift - FIRST_FILM_ID;
    if (this.#names) return namedFilm(this.#names, number);
    const stream = filmStream(this.#films, number);
    return stream && this.#inCategory(stream);
  }
  seriesById(id: number) {
    const entry = seriesEntry(this.#series, id - this.#shift - 1);
    return entry && this.#withPictures(entry);
  }
  episodeById = (id: number) => episodeAt(this.#series, id - this.#shift - FIRST_EPISODE_ID);

  #withName(stream: LiveStream) {
    return this.#names ? namedChannel(this.#names, stream) : stream;
  }

  #withPictures(entry: SeriesEntry) {
    return this.#names ? listedSeries(entry) : entry;
  }

  #inCategory(stream: FilmStream): FilmStream {
    const hasMoved = this.#hasMoreCategories && stream.isAdult && stream.number % 2 === 0;
    return hasMoved ? { ...stream, categoryIds: [MORE_ADULT_FILMS] } : stream;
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
