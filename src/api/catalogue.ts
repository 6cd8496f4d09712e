import type { DateTime, Day, Int, Maybe } from './contract.ts';
import type { Credit, XRay } from './people.ts';
import type { PlaylistType } from './playlists.ts';

/**
 * The entries of the active playlist, for devices that cannot reach its provider themselves. Those that
 * differ only in quality are one film, series or channel, with its versions in `resolutions`, the best first.
 */
export interface Category {
  category_id: string;
  category_name: string;
}
export interface Channel {
  streamId: Int;
  name: string;
  displayName?: Maybe<string>;
  logo?: Maybe<string>;
  /** The first of `categoryIds`, here and for films and series. */
  categoryId?: Maybe<string>;
  categoryIds: string[];
  epgChannelId?: Maybe<string>;
  /** In seconds since 1970, like that of films. */
  added?: Maybe<string>;
  isAdult: boolean;
  resolutions: StreamVersion[];
}
export interface Film {
  streamId: Int;
  name: string;
  displayName?: Maybe<string>;
  logo?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  categoryId?: Maybe<string>;
  categoryIds: string[];
  rating?: Maybe<number>;
  added?: Maybe<string>;
  isAdult: boolean;
  containerExtension?: Maybe<string>;
  tmdbId?: Maybe<Int>;
  /** As the provider writes it, and so for all versions. */
  rawName?: Maybe<string>;
  rawNames: string[];
  resolutions: FilmVersion[];
}
export interface Series {
  seriesId: Int;
  name: string;
  cover?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  plot?: Maybe<string>;
  cast?: Maybe<string>;
  director?: Maybe<string>;
  genre?: Maybe<string>;
  releaseDate?: Maybe<string>;
  rating?: Maybe<number>;
  categoryId?: Maybe<string>;
  categoryIds: string[];
  lastModified?: Maybe<string>;
  episodeRunTime?: Maybe<string>;
  tmdbId?: Maybe<Int>;
  rawName?: Maybe<string>;
  rawNames: string[];
  resolutions: SeriesVersion[];
}
export interface SeriesVersion {
  seriesId: Int;
  quality: string;
  isBackup: boolean;
  /** The provider's name does not say it, so `quality` means nothing. */
  qualityUnknown?: Maybe<boolean>;
}
export interface FilmVersion extends StreamVersion {
  containerExtension?: Maybe<string>;
  qualityUnknown?: Maybe<boolean>;
}
export interface StreamVersion {
  streamId: Int;
  quality: string;
  label: string;
  /** From 1 for SD to 5 for 4K, or 0 to be ranked by its label. */
  rank: number;
  isBackup: boolean;
}

interface TitleFacts {
  plot?: Maybe<string>;
  cast?: Maybe<string>;
  director?: Maybe<string>;
  genre?: Maybe<string>;
  releaseDate?: Maybe<string>;
  rating?: Maybe<number>;
  backdropUrl?: Maybe<string>;
  logoUrl?: Maybe<string>;
  trailerUrl?: Maybe<string>;
  tmdbId?: Maybe<Int>;
  tmdbCast?: Maybe<Credit[]>;
  xray?: Maybe<XRay>;
}
export interface FilmDetail extends TitleFacts {
  streamId: Int;
  name?: Maybe<string>;
  duration?: Maybe<string>;
  durationSecs?: Maybe<Int>;
  posterUrl?: Maybe<string>;
  containerExtension?: Maybe<string>;
  added?: Maybe<string>;
  categoryId?: Maybe<string>;
}
export interface SeriesDetail extends TitleFacts {
  /** The usual length of an episode, for those that name none. */
  durationSecs?: Maybe<Int>;
  name?: Maybe<string>;
  cover?: Maybe<string>;
  seasons?: Season[];
  /** By the number of their season. */
  episodes?: Record<string, Episode[]>;
}
export interface Season {
  seasonNumber: Int;
  name: Maybe<string>;
  episodeCount: Int;
}
export interface Episode {
  /** Its stream id. */
  id: string;
  episodeNum: Int;
  title: string;
  containerExtension: string;
  season?: Maybe<Int>;
  plot?: Maybe<string>;
  duration?: Maybe<string>;
  releaseDate?: Maybe<string>;
  rating?: Maybe<number>;
  movieImage?: Maybe<string>;
  videoWidth?: Maybe<Int>;
  videoHeight?: Maybe<Int>;
}

export interface PlatformCatalogue {
  type: 'tv' | 'movie';
  language?: Maybe<string>;
  generatedAt?: Maybe<DateTime>;
  /** Names by genre id. */
  genres: Record<string, string>;
  platforms: Platform[];
  short: PlatformTitle[];
}
export interface Platform {
  /** netflix, prime, disney, apple, max, paramount or canal */
  id: string;
  items: PlatformTitle[];
}
/** A popular title of a streaming platform. The names are short because the list is long. */
export interface PlatformTitle {
  /** TMDB id */
  id: Int;
  /** title */
  t: string;
  /** original title */
  ot?: Maybe<string>;
  /** original language */
  l?: Maybe<string>;
  /** genre ids */
  g: Int[];
  /** date */
  d?: Maybe<Day>;
  /** rating */
  v?: Maybe<number>;
  /** number of votes */
  vc: Int;
  /** popularity */
  p: Int;
  /** TMDB path of the backdrop */
  bd?: Maybe<string>;
  /** TMDB path of the poster */
  po?: Maybe<string>;
  /** countries */
  c: string[];
  /** whether it is a miniseries */
  mini: boolean;
}

export interface Bootstrap {
  playlist: {
    id: string;
    name?: Maybe<string>;
    type?: Maybe<PlaylistType>;
    movieCount?: Maybe<Int>;
    seriesCount?: Maybe<Int>;
    channelCount?: Maybe<Int>;
  };
  live: { categories: Category[] };
  vod: { categories: Category[] };
  series: { categories: Category[] };
  cacheSources?: Maybe<{ live: string; vod: string; series: string }>;
}

/** `grouped` asks for versions, not a row for each of the provider's entries. 404: there is no playlist. */
interface ListQuery {
  grouped?: '1';
}

export interface CatalogueCalls {
  /** What a start needs to know of the playlist before its lists are there. */
  'GET /player/bootstrap': { data: Bootstrap };
  'GET /player/live/categories': { query: ListQuery; data: { categories: Category[] } };
  'GET /player/vod/categories': { data: { categories: Category[] } };
  'GET /player/series/categories': { data: { categories: Category[] } };
  'GET /player/live/channels': { query: ListQuery; data: { channels: Channel[] } };
  'GET /player/vod/movies': { query: ListQuery; data: { movies: Film[] } };
  'GET /player/series': { query: ListQuery; data: { series: Series[] } };
  /** With a TMDB id, film data is added. It is all there is for lists that only the device reads. */
  'GET /player/vod/movie/:id': { query: { tmdbId?: Int }; data: { movie: FilmDetail } };
  'GET /player/series/:id': { query: { tmdbId?: Int }; data: { series: SeriesDetail } };
  /** The popular titles of each streaming platform in the viewer's country. `short` holds short films. */
  'GET /catalog/platforms': {
    query: { type: 'tv' | 'movie' };
    data: PlatformCatalogue;
  };
}
