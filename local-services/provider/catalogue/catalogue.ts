import type { Title } from '../../world.ts';
import { type FilmStream, filmStream, filmStreams } from './films.ts';
import { type LiveStream, liveStream, liveStreams } from './live.ts';
import { type Episode, episodeAt, episodesOf, seriesEntries, seriesEntry } from './series.ts';

const LIVE_SHARE = 0.12;
const FILM_SHARE = 0.55;
/** The others of the invented world are still to come out. */
const RELEASED_SHARE = 0.87;
const STREAMS_PER_CHANNEL = 4;
const EPISODES_PER_SERIES = 26.4;

const FIRST_FILM_ID = 1_000_000;
const FIRST_EPISODE_ID = 2_000_000;
const RENUMBERED_BY = 10_000_000;

/**
 * All that the provider offers. Nothing is held: each entry follows from its number, so that size costs nothing
 * until somebody reads the whole list.
 */
export class Catalogue {
  readonly #channels: number;
  readonly #films: number;
  readonly #series: number;
  #shift = 0;

  /** About so many lines has its M3U list. */
  constructor(entries: number) {
    this.#channels = Math.ceil((entries * LIVE_SHARE) / STREAMS_PER_CHANNEL);
    this.#films = Math.round((entries * FILM_SHARE) / RELEASED_SHARE);
    this.#series = Math.round(
      (entries * (1 - LIVE_SHARE - FILM_SHARE)) / EPISODES_PER_SERIES / RELEASED_SHARE,
    );
  }

  /** From now on all streams have other numbers, as after a move to another server. */
  renumber() {
    this.#shift += RENUMBERED_BY;
  }

  /** Below all numbers that are in use now. */
  get firstId() {
    return this.#shift;
  }

  live = (categoryId?: number) => liveStreams(this.#channels, categoryId);
  films = () => filmStreams(this.#films);
  series = () => seriesEntries(this.#series);
  *episodes() {
    for (const entry of this.series()) yield* episodesOf(entry);
  }

  liveId = (stream: LiveStream) => this.#shift + stream.number;
  filmId = (stream: FilmStream) => this.#shift + FIRST_FILM_ID + stream.number;
  seriesId = (entry: { number: number }) => this.#shift + entry.number + 1;
  episodeId = (episode: Episode) => this.#shift + FIRST_EPISODE_ID + episode.number;

  liveById = (id: number) => liveStream(this.#channels, id - this.#shift);
  filmById = (id: number) => filmStream(this.#films, id - this.#shift - FIRST_FILM_ID);
  seriesById = (id: number) => seriesEntry(this.#series, id - this.#shift - 1);
  episodeById = (id: number) => episodeAt(this.#series, id - this.#shift - FIRST_EPISODE_ID);
}

/** When the provider took a title in, in seconds since 1970: never before it came out, nor ahead of now. */
export function addedAt(title: Title) {
  const released = Date.parse(title.releaseDate) / 1000;
  const opened = Date.UTC(2022, 0, 1) / 1000 + (title.index % 1500) * 86_400;
  return Math.min(Math.max(released, opened), Math.floor(Date.now() / 1000) - 3600);
}
