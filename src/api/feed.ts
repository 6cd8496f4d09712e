import type { Aliases, DateTime, Int, Maybe } from './contract.ts';
import type { DeviceGuideWish } from './live.ts';
import type { SportsEvent } from './sports.ts';
import type { EditorsPicture, TitleCard } from './titles.ts';

/** Everything that the first tab shows. */
export interface Feed extends Aliases<'liveDeviceEpg'> {
  /** The playlist is still being read, or film data left a row out, so the same call brings more titles later. */
  isPartial?: Maybe<boolean>;
  /**
   * Made of the playlist's own titles, because film data did not answer. It is partial, and never takes the place of
   * a home that was made of film data.
   */
  isStandIn?: Maybe<boolean>;
  /** The last attempt to read the playlist has failed, and there is no earlier list of its titles. */
  isProviderSilent?: Maybe<boolean>;
  /** Shown when `heroes` is empty. */
  hero?: Maybe<Hero>;
  heroes: Hero[];
  trending: TitleCard[];
  /** Films for the row of new ones, in case the playlist does not say when they were added. */
  newReleases?: Maybe<TitleCard[]>;
  lists: TitleList[];
  favoriteActors: Spotlight[];
  forYou: { items: Recommendation[] };
  /** A match that takes the place of the hero. */
  liveHero?: Maybe<LiveHero>;
  tonight?: TonightItem[];
  tonightEmptyReason?: Maybe<
    'no_playlist' | 'unsupported_playlist' | 'live_unavailable' | 'international_break'
  >;
  deviceEpg?: Maybe<DeviceGuideWish>;
}

/** A title that fills the top of the home. */
export interface Hero extends EditorsPicture, Aliases<'descriptionFr' | 'descriptionEn'> {
  id: string;
  title: string;
  type: 'movie' | 'tv';
  year?: Maybe<string>;
  description: string;
  genres: string[];
  tmdbId?: Maybe<Int>;
  tmdbPosterPath?: Maybe<string>;
  /** Unknown while the playlist has not been matched. */
  isAvailableInPlaylist?: Maybe<boolean>;
  streamId?: Maybe<string>;
  playlistId?: Maybe<string>;
  tagline?: Maybe<string>;
  posterUrl?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  logoUrl?: Maybe<string>;
  /** "#RRGGBB" */
  accentColor?: Maybe<string>;
  tmdbRating?: Maybe<number>;
  runtimeMinutes?: Maybe<Int>;
  seasons?: Maybe<Int>;
  /** Chosen for this profile. */
  personalized: boolean;
  themeKey?: Maybe<string>;
  /** The heading, such as "New in your playlist". */
  themeLabel?: Maybe<string>;
}

export interface TitleList {
  id: string;
  title: string;
  /** Shown in every language but French. */
  titleEn: string;
  source: string;
  showRanking: boolean;
  displayOrder?: Maybe<Int>;
  isActive?: Maybe<boolean>;
  items: TitleCard[];
  /** A list of the type PERSONALIZED is not shown. */
  type?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  tags: string[];
}

/** A title chosen for this profile. */
export interface Recommendation {
  tmdbId: Int;
  title: string;
  type: 'MOVIE' | 'SERIES';
  year?: Maybe<Int>;
  imageUrl?: Maybe<string>;
  backdropUrl?: Maybe<string>;
  rating?: Maybe<number>;
  overview?: Maybe<string>;
  /** TMDB's genre ids. */
  genres: Int[];
  relevanceScore?: Maybe<Int>;
  basedOn?: Maybe<string[]>;
  isAvailableInPlaylist: boolean;
  streamId?: Maybe<string>;
  playlistId?: Maybe<string>;
  quality?: Maybe<string>;
  reason?: Maybe<RecommendationReason>;
  actorName?: Maybe<string>;
}
export interface RecommendationReason {
  code: 'favorite_actor' | 'genre_decade' | 'genre' | 'decade' | 'popular';
  genre?: Maybe<string>;
  decade?: Maybe<string>;
  actor?: Maybe<string>;
}

export interface BecauseYouWatched {
  source: { tmdbId?: Maybe<Int>; title: string; posterUrl?: Maybe<string> };
  items: Recommendation[];
  basedOn: TasteProfile;
}
export interface TasteProfile {
  topGenres: string[];
  topDecades: Int[];
  favoriteActorNames: string[];
  sampleCount?: Maybe<Int>;
}
export interface ActorRail {
  actorName: string;
  items: Recommendation[];
}

export interface CommunityTrending {
  source: 'community' | 'tmdb';
  items: TrendingTitle[];
}
export interface TrendingTitle {
  rank: Int;
  tmdbId: Int;
  title: string;
  type: 'MOVIE' | 'SERIES';
  year?: Maybe<string>;
  imageUrl?: Maybe<string>;
  rating?: Maybe<number>;
  overview?: Maybe<string>;
  isAvailableInPlaylist: boolean;
}

/** An actor with one of their titles. */
export interface Spotlight {
  actorId: Int;
  actorName: string;
  actorPhoto?: Maybe<string>;
  featuredTitle: string;
  featuredType: 'MOVIE' | 'SERIES';
  featuredTmdbId?: Maybe<Int>;
  featuredPoster?: Maybe<string>;
  featuredBackdrop?: Maybe<string>;
  featuredLogo?: Maybe<string>;
  featuredRating?: Maybe<number>;
  featuredTagline?: Maybe<string>;
  genres?: Maybe<string[]>;
  isAvailableInPlaylist?: Maybe<boolean>;
}

export interface LiveHero extends Aliases<'endsAt'> {
  reason: 'major' | 'followed' | 'final';
  event: SportsEvent;
  keepUntil: DateTime;
}

/** What the evening offers: matches, and episodes of the profile's series. */
export type TonightItem =
  | { kind: 'live_event'; id: string; startsAt?: Maybe<DateTime>; event: SportsEvent }
  | { kind: 'agenda'; id: string; startsAt?: Maybe<DateTime>; item: SportsEvent }
  | {
      kind: 'episode';
      id: string;
      startsAt?: Maybe<DateTime>;
      title?: Maybe<string>;
      seriesName?: Maybe<string>;
      tmdbId?: Maybe<Int>;
      seasonNumber?: Maybe<Int>;
      episodeNumber?: Maybe<Int>;
      posterPath?: Maybe<string>;
      isAvailableInPlaylist?: Maybe<boolean>;
    };

export interface Mood {
  id: string;
  label: string;
  emoji: string;
  /** "#RRGGBB", or "#AARRGGBB" with the opacity. */
  gradientColors: string[];
}
/** Without a `tmdbId`, a title is known by its `streamId` and `playlistId`. */
export interface MoodPick extends Omit<Recommendation, 'tmdbId' | 'genres' | 'relevanceScore' | 'basedOn'> {
  tmdbId?: Maybe<Int>;
  genres: string[];
}

export interface SmartSearch extends Aliases<'liveDeviceEpg'> {
  favoriteActors: Spotlight[];
  intent?: Maybe<SearchIntent>;
  /** The query reads like a wish, which the mood roulette can fulfil. */
  showMoodRoulette?: Maybe<boolean>;
  liveEvents?: Maybe<LiveAnswer>;
  deviceEpg?: Maybe<DeviceGuideWish>;
}
type SearchIntent = 'wish' | 'team' | 'channel' | 'title';
/** What a query finds among matches and programmes. */
export interface LiveAnswer {
  intent: SearchIntent | 'empty';
  /** Matches that run or begin soon. */
  events: SportsEvent[];
  /** Matches that begin later. */
  next: SportsEvent[];
  channels: ProgrammeHit[];
  meta: { supported: boolean };
}
export interface ProgrammeHit {
  streamId: Int;
  name: string;
  now?: Maybe<{ title: string }>;
  next?: Maybe<{ title: string; startsAt?: Maybe<DateTime> }>;
}

export interface FeedCalls {
  /**
   * With the header `x-cache-only: true`, only a stored response may be sent, else 404; with
   * `x-force-refresh: true`, only a new one.
   */
  'GET /explorer/all': { data: Feed };
  /** While there are none, the home asks the viewer to like three titles. */
  'GET /explorer/for-you': { query: { limit?: Int }; data: { items: Recommendation[] } };
  'GET /explorer/because-you-watched': { data: { sections: BecauseYouWatched[] } };
  'GET /explorer/with-favorite-actors': { data: { actors: ActorRail[] } };
  /** Shown only when the source is "community". */
  'GET /explorer/community-trending': {
    query: { type: 'all'; period: string };
    data: CommunityTrending;
  };

  'GET /explorer/moods': { data: { moods: Mood[] } };
  /**
   * The levels go from "0.0" to "1.0". `reroll` asks for other titles than last time. 429 names the seconds
   * to wait in `retryAfter`.
   */
  'GET /explorer/mood-pick': {
    query: {
      mood?: string;
      intensity?: string;
      humor?: string;
      complexity?: string;
      reroll?: 'true';
      /** A wish in the viewer's own words. */
      prompt?: string;
    };
    data: {
      items: MoodPick[];
      /** The playlist does not say which titles fit, since it names no genres or countries. These are its best ones. */
      isUnsorted?: Maybe<boolean>;
    };
  };

  /** What a device cannot find in its own lists. 400: the query is too short to find anything. */
  'GET /explorer/smart-search': {
    query: { q: string };
    data: SmartSearch;
  };
}
