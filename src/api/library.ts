import type { Aliases, DateTime, Int, Maybe } from './contract.ts';
import type { TitleCard } from './titles.ts';

/**
 * Rows that other devices learn of through the realtime channel are written in snake case, as its tables are.
 */

/** A film or series to watch later. It is known by its stream id and type. */
export interface Bookmark {
  stream_id: Int;
  media_type: 'movie' | 'series';
  title: string;
  poster_url?: Maybe<string>;
  backdrop_url?: Maybe<string>;
  year?: Maybe<string>;
  rating?: Maybe<number>;
  tmdb_id?: Maybe<Int>;
  created_at: DateTime;
}

/** How far a film or episode has been watched. From 92 % on it counts as seen. */
export interface Progress {
  stream_id: Int;
  media_type: 'movie' | 'episode';
  title: string;
  subtitle?: Maybe<string>;
  position_ms: Int;
  duration_ms: Int;
  poster_url?: Maybe<string>;
  backdrop_url?: Maybe<string>;
  series_id?: Maybe<Int>;
  season_number?: Maybe<Int>;
  episode_number?: Maybe<Int>;
  container_extension?: Maybe<string>;
  tmdb_id?: Maybe<Int>;
  /** Of the film or the series, as the list says it. It tells remakes with one TMDB id apart. */
  year?: Maybe<Int>;
  category_id?: Maybe<string>;
  /**
   * On the newest entry of a series: whether "Continue watching" shows the series. If the viewer has taken it
   * off the list, this is the last episode that was known then.
   */
  card?: Maybe<'open' | { season: Int; episode: Int }>;
  updated_at: DateTime;
}

/** Stands among the progress for a series whose last episode was seen. The next one may be known. */
export interface CaughtUp {
  kind: 'caught_up';
  /** By which the viewer removes it from the list. */
  event_id: string;
  tmdb_id?: Maybe<Int>;
  series_id?: Maybe<Int>;
  series_name: string;
  poster_url?: Maybe<string>;
  backdrop_url?: Maybe<string>;
  next_season?: Maybe<Int>;
  next_episode?: Maybe<Int>;
  /** When the playlist should have the next episode. */
  estimated_iptv_date?: Maybe<DateTime>;
  confidence_level?: Maybe<string>;
  updated_at: DateTime;
}

/** What the backend put at the head of the list because an episode has been seen. */
export interface SavedProgress {
  nextEpisodeInserted?: Maybe<Progress>;
  caughtUpInserted?: Maybe<CaughtUp>;
}

export interface FavouriteTitles {
  data: FavouriteTitle[];
}
export interface FavouriteTitle {
  id: string;
  tmdbId: Int;
  title: string;
  /** Series have this too. */
  name?: Maybe<string>;
  release_date?: Maybe<string>;
  first_air_date?: Maybe<string>;
  poster_path?: Maybe<string>;
  backdrop_path?: Maybe<string>;
  vote_average?: Maybe<number>;
  overview?: Maybe<string>;
  genres: string[];
}
interface NewFavourite {
  tmdbId: Int;
  title: string;
  name?: Maybe<string>;
  posterPath?: Maybe<string>;
  releaseDate?: Maybe<string>;
  firstAirDate?: Maybe<string>;
}
export interface FavouriteStar {
  id: string;
  starName: string;
  starType: string;
  starPhoto?: Maybe<string>;
  tmdbId?: Maybe<Int>;
}

export interface Team extends Aliases<'team_name' | 'team_logo' | 'external_id'> {
  /** Digits. */
  id: string;
  teamName: string;
  sport?: Maybe<string>;
  league?: Maybe<string>;
  teamLogo?: Maybe<string>;
  externalId?: Maybe<string>;
  externalApi?: Maybe<string>;
}
/** A team that can be made a favourite. */
export interface TeamHit extends Aliases<'id' | 'strTeam' | 'strSport' | 'strLeague' | 'strTeamBadge'> {
  externalId: string;
  teamName: string;
  sport: string;
  league?: Maybe<string>;
  country?: Maybe<string>;
  teamLogo?: Maybe<string>;
}

/** Everything here belongs to the profile. Lists come newest first. */
export interface LibraryCalls {
  'GET /bookmarks': { data: { items: Bookmark[] } };
  'POST /bookmarks': {
    body: {
      streamId: Int;
      mediaType: Bookmark['media_type'];
      title: string;
      posterUrl?: Maybe<string>;
      backdropUrl?: Maybe<string>;
      year?: Maybe<string>;
      rating?: Maybe<number>;
      tmdbId?: Maybe<Int>;
    };
    status: 201;
  };
  'DELETE /bookmarks/:stream/:type': object;

  'GET /watch-progress': {
    data: {
      items: (Progress | CaughtUp)[];
      /** Whether saves may say more: `year`, `card`, and how old they are (`ageMs`). */
      takesAges?: Maybe<boolean>;
      /** Whether the list holds every entry of the playlist, each episode with its `card`. */
      isWhole?: Maybe<boolean>;
    };
  };
  /** Sent every 15 s while something plays, and at its end. */
  'PUT /watch-progress': {
    body: {
      playlistId?: Maybe<string>;
      /**
       * Negative for an entry whose number the provider has given to another title. Refuse it, and the entry stays on the
       * device that knows it.
       */
      streamId: Int;
      mediaType: Progress['media_type'];
      title: string;
      subtitle?: Maybe<string>;
      positionMs: Int;
      durationMs: Int;
      posterUrl?: Maybe<string>;
      backdropUrl?: Maybe<string>;
      seriesId?: Maybe<Int>;
      seasonNumber?: Maybe<Int>;
      episodeNumber?: Maybe<Int>;
      containerExtension?: Maybe<string>;
      tmdbId?: Maybe<Int>;
      categoryId?: Maybe<string>;
      /** This and the next two are only sent to backends that say `takesAges`. */
      year?: Progress['year'];
      /** Of an episode. "open" where it is missing, because the series is being watched. */
      card?: Progress['card'];
      /**
       * How long ago the position was reached. Answer 409 with the code `OUTDATED` if a newer one is known,
       * or if the history has been cleared since.
       */
      ageMs?: Maybe<Int>;
      /** From 85 % of an episode on: this one and those that follow it, at most 60. */
      upcomingEpisodes?: Maybe<
        readonly {
          id: Int;
          season: Int;
          episode: Int;
          ext?: Maybe<string>;
          duration?: Maybe<string | number>;
        }[]
      >;
    };
    data: SavedProgress;
  };
  /**
   * The viewer has taken the series off "Continue watching". `stream` is that of its newest entry. Only sent to
   * backends whose list is whole.
   */
  'PUT /watch-progress/:stream/card': { body: { season: Int; episode: Int } };
  /** Clears the history, with that of the channels. */
  'DELETE /watch-progress': object;
  'DELETE /watch-progress/:stream/:type': object;
  'DELETE /watch-progress/caught-up/:event': object;
  /** The episodes of one series. */
  'GET /watch-progress/series/:series': { query: { tmdbId?: Int }; data: Progress[] };

  'GET /favorites/vod': { data: { movies: FavouriteTitles; series: FavouriteTitles } };
  'POST /favorites/movies': { body: NewFavourite };
  'POST /favorites/series': { body: NewFavourite };
  /** By TMDB id. */
  'DELETE /favorites/movies/:id': object;
  'DELETE /favorites/series/:id': object;
  'GET /favorites/stars': { data: { stars: FavouriteStar[] } };
  /** No call removes a star. */
  'POST /favorites/stars': {
    body: { starName: string; starType: 'ACTOR'; starPhoto?: Maybe<string>; tmdbId?: Maybe<Int> };
    data: FavouriteStar;
  };
  'GET /favorites/teams': { data: { teams: Team[] } };
  /** 409: it is a favourite already. 403 with a code: no more are allowed. */
  'POST /favorites/teams': { body: TeamHit & { externalApi: string }; data: Team; status: 201 };
  'DELETE /favorites/teams/:id': object;

  /** What the set-up suggests, by TMDB ids. It is shown in the order of the response. */
  'POST /favorites/curated': {
    body: { ids: readonly Int[]; type: 'movie' | 'tv' | 'person' };
    data: { results: TitleCard[] };
  };
  /** For "team", the results are teams. */
  'GET /favorites/trending': {
    query: { type: 'movie' | 'series' | 'actor' | 'team' };
    data: { results: TitleCard[] | TeamHit[] };
  };
  'GET /favorites/search/vod': {
    query: { q: string; type: 'movie' | 'series' | 'actor' };
    data: { items: TitleCard[] };
  };
  /** `q` has two characters or more. */
  'GET /favorites/search/teams': { query: { q: string }; data: { teams: TeamHit[] } };
}
