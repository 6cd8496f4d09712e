import type { SeriesDetail } from './catalogue.ts';
import type { Aliases, DateTime, Int, Maybe } from './contract.ts';

/**
 * A title as lists show it. Members that end in "Url" are complete addresses, those that
 * end in "Path" are TMDB paths.
 */
export interface TitleCard
  extends EditorsPicture,
    Aliases<'verificationStatus' | 'tmdbPosterPath' | NameAtTmdb> {
  id: string;
  title: string;
  type: 'MOVIE' | 'SERIES' | 'ACTOR' | 'DOCUMENTARY' | 'CHANNEL';
  tmdbId?: Maybe<Int>;
  year?: Maybe<string>;
  rating?: Maybe<number>;
  genres: string[];
  overview?: Maybe<string>;
  releaseDate?: Maybe<string>;
  imageUrl?: Maybe<string>;
  posterPath?: Maybe<string>;
  backdropPath?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  /** Whether the active playlist has it. NOTCHECKED: not known yet. */
  availabilityStatus?: 'AVAILABLE' | 'UNAVAILABLE' | 'NOTCHECKED';
  showUnavailableBadge?: boolean;
  /** When a playlist that lacks it should have it. */
  estimatedArrival?: Maybe<DateTime>;
  /** Its place in a ranking. */
  rank?: Maybe<Int>;
  /** Counts only together with the playlist that it belongs to, here and in all other titles. */
  streamId?: Maybe<string>;
  playlistId?: Maybe<string>;
  quality?: Maybe<string>;
}
type NameAtTmdb =
  'name' | 'release_date' | 'first_air_date' | 'poster_path' | 'profile_path' | 'backdrop_path';

/** A picture that is shown in place of TMDB's poster. */
export interface EditorsPicture {
  useCustomImage?: Maybe<boolean>;
  /** Its path in the public storage of the accounts: in "recommendations", or "hero-images" for a hero. */
  customImagePath?: Maybe<string>;
}

/** Everything that a title's page shows. */
export interface TitleItem {
  id: string;
  title: string;
  type: 'movie' | 'tv';
  year?: Maybe<Int>;
  rating?: Maybe<number>;
  genres: string[];
  imageUrl?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  overview?: Maybe<string>;
  releaseDate?: Maybe<string>;
  runtime?: Maybe<Int>;
  originalLanguage?: Maybe<string>;
  voteAverage?: Maybe<number>;
  voteCount?: Maybe<Int>;
  popularity?: Maybe<number>;
  cast: CastMember[];
  director?: Maybe<string>;
  trailerUrl?: Maybe<string>;
  tmdbId?: Maybe<Int>;
  imdbId?: Maybe<string>;
  isAvailableInPlaylist: boolean;
  /** The playlist is still being matched with the film database. */
  isChecking: boolean;
  /** It has been matched, so a title that was not found is not there. */
  wasChecked: boolean;
  /** The viewer's playlists that have it. */
  availablePlaylists: AvailablePlaylist[];
  createdAt?: Maybe<DateTime>;
  updatedAt?: Maybe<DateTime>;
  list?: Maybe<{ id: string; title: string; titleEn?: Maybe<string> }>;
  streamUrl?: Maybe<string>;
  streamName?: Maybe<string>;
  streamId?: Maybe<string>;
  playlistId?: Maybe<string>;
  estimatedArrival?: Maybe<DateTime>;
}
export interface CastMember {
  id?: Maybe<string>;
  name: string;
  character?: Maybe<string>;
  profilePath?: Maybe<string>;
  order?: Maybe<Int>;
}
export interface AvailablePlaylist {
  playlistId: string;
  playlistName: string;
  streamName: string;
  streamId?: Maybe<string>;
  category?: Maybe<string>;
  /** How it was found: "tmdb" by its id, "title" by its name. */
  matchType?: Maybe<string>;
  /** In percent. */
  confidenceScore?: Maybe<Int>;
}

/**
 * The home shows the first logo of a title in place of its name. Without one it shows the original name, and
 * without a backdrop here or in the feed, the top of a wide screen stays empty.
 */
export interface TitleImages {
  backdrops: Picture[];
  logos: Picture[];
  posters: Picture[];
}
export interface Picture {
  url: string;
}

export interface StreamDetails extends Partial<TitleItem> {
  category?: Maybe<string>;
  matchType?: Maybe<string>;
  confidenceScore?: Maybe<Int>;
}

/** One of the streams of a title in the active playlist. */
export interface TitleVersion extends Aliases<'playlistName'> {
  streamId: string;
  quality: string;
  name: string;
  qualityScore: Int;
  playlistId: string;
  /** The playlist's name. */
  sourcePlaylist: string;
}

export interface MatchingProgress {
  status: 'NOT_STARTED' | 'RUNNING' | 'COMPLETED' | 'FAILED' | 'CANCELLED';
  progress?: Maybe<{
    total: Int;
    matched: Int;
    percentage: number;
    currentBatch?: Maybe<Int>;
    /** In seconds. */
    estimatedTimeRemaining?: Maybe<Int>;
  }>;
  startedAt?: Maybe<DateTime>;
  completedAt?: Maybe<DateTime>;
  /** In milliseconds. */
  duration?: Maybe<number>;
  matchedCount?: Maybe<number>;
  matchRate?: Maybe<number>;
  error?: Maybe<string>;
}

interface KindQuery {
  type?: 'movie' | 'tv' | 'series';
}

/**
 * `:key` is "tmdb_lookup_" and a TMDB id, a bare TMDB id, or a stream or series id of the
 * active playlist. 404: none.
 */
export interface TitleCalls {
  'GET /explorer/item/:key': { query: KindQuery; data: { item: TitleItem } };
  'GET /explorer/item/:key/similar': { query: KindQuery; data: { items: TitleItem[] } };
  /** The best first. */
  'GET /explorer/item/:key/versions': { query: KindQuery; data: { versions: TitleVersion[] } };
  /** These are known by their TMDB id. */
  'GET /explorer/tmdb-item/:id': {
    query: KindQuery;
    data: { item: TitleItem; tmdbImages?: Maybe<TitleImages> };
  };
  'GET /explorer/tmdb-images/:id': { query: KindQuery; data: TitleImages };
  'GET /explorer/trailer/:id': { query: KindQuery; data: { trailerUrl?: Maybe<string> } };
  /** The title with the stream that the viewer has chosen. */
  'GET /explorer/similar-item/:id': {
    query: KindQuery & { playlistId: string; streamId: string };
    data: { item: TitleItem };
  };
  'GET /explorer/series-info': { query: { seriesId: string; playlistId: string }; data: SeriesDetail };
  /** Where a title can be played. 404 or 503: nowhere. */
  'POST /explorer/stream-details': {
    body: { recommendationItemId: string; playlistId: string; type?: KindQuery['type'] };
    data: { details: StreamDetails };
  };
  'POST /explorer/stream-url': {
    body: {
      streamId: string;
      playlistId: string;
      /** Without it, the stream is a film's. */
      contentType?: Maybe<string>;
      episodeId?: Maybe<string>;
      containerExtension?: Maybe<string>;
    };
    data: { streamUrl: string };
  };

  /** How far the active playlist has been matched with the film database. 404: no matching runs. */
  'GET /explorer/matching-progress': { data: MatchingProgress };
  /** The viewer wants the playlist to be matched again. */
  'POST /explorer/refresh-matches': object;
  /**
   * Titles that a device found in the playlist, or did not find although the backend said so. At most 500. They hold for
   * the calling profile: another one may have hidden other categories.
   */
  'POST /explorer/client-matches': {
    body: {
      playlistId: string;
      items: readonly {
        tmdbId: Int;
        type: 'movie' | 'series';
        serverAvailable: boolean;
        streamId?: Maybe<string>;
        method?: Maybe<'tmdb' | 'title'>;
      }[];
    };
  };
}
