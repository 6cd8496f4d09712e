import type { DateTime, Int, Maybe } from './contract.ts';

/** A subscription or list of the viewer. It belongs to the account; each profile has its active one. */
export interface Playlist {
  id: string;
  name: string;
  url: string;
  type: PlaylistType;
  username?: Maybe<string>;
  macAddress?: Maybe<string>;
  /** When it was added. It tells a playlist from one that had the same id, was deleted and is added again. */
  createdAt?: Maybe<DateTime>;
  /** VALIDATING until its entries have been counted for the first time. */
  status: 'ONLINE' | 'OFFLINE' | 'WARNING' | 'PENDING' | 'MAINTENANCE' | 'VALIDATING';
  /**
   * Why it is not online: subscription_expired, account_banned, account_disabled, rate_limited … An account that has run
   * out and is still served is ONLINE with subscription_expired.
   */
  statusReason?: Maybe<string>;
  /** In percent. */
  uptime: number;
  /** In milliseconds. */
  responseTime: Int;
  /** While all three are 0, they count as unknown, and the set-up waits for them, for a minute at most. */
  channelCount: Int;
  movieCount: Int;
  seriesCount: Int;
  lastUpdate: Maybe<DateTime>;
  categories?: Maybe<string[]>;
  isValidated?: Maybe<boolean>;
  serverLocation?: Maybe<string>;
  expirationDate?: Maybe<DateTime>;
  /** Out of 10. */
  qualityScore: number;
  /** The login of an Xtream account. The device connects to the provider itself and needs it. */
  xtreamHost?: Maybe<string>;
  xtreamUsername?: Maybe<string>;
  xtreamPassword?: Maybe<string>;
  liveUrlFormat?: Maybe<LiveFormat>;
  /** How many streams the provider lets the account play at once, if it says so. */
  maxConnections?: Maybe<Int>;
  /** A word about its film data, shown under "TMDB" beside the counts. */
  tmdbIntegration?: Maybe<string>;
  /** Whether the film database in use describes this playlist's titles. Missing means yes. */
  hasFilmData?: Maybe<boolean>;
  /** Whether the backend knows the matches that it shows. Missing means yes. */
  hasMatchSchedule?: Maybe<boolean>;
  /** Whether the backend finds subtitles for its films and episodes. Missing means yes. */
  hasOnlineSubtitles?: Maybe<boolean>;
  /** Whether the backend knows where the intros of its episodes begin and end. Missing means yes. */
  hasIntroSegments?: Maybe<boolean>;
  /** Whether questions about programmes may name the channels by their keys. Missing means no. */
  takesChannelKeys?: Maybe<boolean>;
}
export type PlaylistType = 'M3U' | 'XTREAM' | 'MAC_PORTAL';
/** 'short' is the address without folder and ending: SERVER/USERNAME/PASSWORD/ID. */
export type LiveFormat = 'm3u8' | 'ts' | 'short';

interface PlaylistForm {
  name: string;
  url: string;
  type: PlaylistType;
  username?: Maybe<string>;
  /** When a playlist is changed without it, the stored one stays. */
  password?: Maybe<string>;
  macAddress?: Maybe<string>;
  /** The device has reached the provider, so the backend need not check it. Sent with the query value. */
  preValidated?: boolean;
  expirationDate?: Maybe<DateTime>;
  authStatus?: Maybe<string>;
}

/** A film or series as a device finds it in a portal. */
export interface PortalTitle {
  type: 'movie' | 'series';
  /** The film's stream id or the series id. */
  streamId: string;
  name: string;
  /** The name of its category. */
  category?: Maybe<string>;
  categoryId?: Maybe<string>;
  imageUrl?: Maybe<string>;
  /** Out of 10. */
  rating?: Maybe<number>;
  year?: Maybe<Int>;
  overview?: Maybe<string>;
  /** In seconds since 1970. */
  added?: Maybe<Int>;
}

export interface NewEpisode {
  season: Int;
  episode: Int;
  tmdbId?: Maybe<Int>;
  /** Without film data, a series is known by its id and name in the playlist. */
  seriesId?: Maybe<Int>;
  title?: Maybe<string>;
}

export interface ActivePlaylist {
  success: true;
  activePlaylist: Playlist | null;
}
export interface ProviderCheck {
  status: 'ONLINE' | 'OFFLINE' | 'WARNING';
  /** The provider may only be busy for a moment. */
  transient: boolean;
}

export interface PlaylistCalls {
  /** `hasFilmData` is false while the film database refuses its key, for accounts without playlists. */
  'GET /playlists': { data: { playlists: Playlist[]; hasFilmData?: Maybe<boolean> } };
  /**
   * Refused with 409 and PLAYLIST_DUPLICATE, or with 400 when the provider refuses: the reason stands as a
   * code in `errors`, and as a text in `data.errorDetails.userMessage`.
   */
  'POST /playlists': {
    query: { pre_validated?: '1' };
    body: PlaylistForm & {
      serverProtocol?: Maybe<string>;
      liveUrlFormat?: Maybe<LiveFormat>;
      maxConnections?: Maybe<Int>;
    };
    data: { playlist: Playlist };
    status: 201;
  };
  /** The playlist of the calling profile, or else the one that the account used last. */
  'GET /playlists/active': { response: ActivePlaylist };
  /** Tells the backend at a start that the viewer's lists will be needed soon. */
  'POST /playlists/initialize-caches': object;
  'GET /playlists/:id': { data: Playlist };
  'PUT /playlists/:id': { query: { pre_validated?: '1' }; body: PlaylistForm; data: Playlist };
  /** 404 counts as done. */
  'DELETE /playlists/:id': object;
  /** For the calling profile. All others keep what they have, also those that have never chosen. */
  'PUT /playlists/:id/set-active': object;
  /** What a device learned from the provider itself. */
  'POST /playlists/:id/client-health': {
    body: {
      ok: boolean;
      stage: 'auth' | 'playback';
      /** banned, expired, auth_failed, timeout or http_STATUS; after playback "live_" or "vod_" and why. */
      errorCode?: Maybe<string>;
      latencyMs?: Maybe<Int>;
      expiresAt?: Maybe<DateTime>;
      /** What a portal holds. Many allow only one session, so open none while a device uses it. */
      channelCount?: Maybe<Int>;
      movieCount?: Maybe<Int>;
      seriesCount?: Maybe<Int>;
    };
  };
  'PUT /playlists/:id/live-format': { body: { liveUrlFormat: LiveFormat } };
  /** How far its titles have been matched with the film database. `progress` is in percent. */
  'GET /playlists/:id/matching-progress': {
    data: {
      status: 'NOT_STARTED' | 'RUNNING' | 'COMPLETED' | 'FAILED';
      progress?: Maybe<Int>;
      totalItems: Int;
    };
  };
  /** Episodes that a device has found at the provider, so that the viewer can be told. */
  'POST /playlists/:id/new-episodes': { body: { items: NewEpisode[] } };
  /**
   * Films and series of a portal that the calling profile sees, without those for adults: first the newest, at most 100,
   * then the newest and the best rated of each category that the device knows, at most 1,000 in all. They replace what
   * was sent before. Without film data its home is made of them, because the backend opens no portal that a device uses.
   * A backend that refuses more than 100 (400, 413 or 422) gets the newest alone.
   */
  'POST /playlists/:id/newest-titles': { body: { items: readonly PortalTitle[] } };
  'POST /playlists/:id/quick-check': { data: ProviderCheck };
  /** Checks the provider and counts its entries. Refused like a new playlist. */
  'POST /playlists/:id/validate': { data: { playlist: Playlist } };
  'GET /playlists/:id/validation-status': {
    data: { playlistId?: Maybe<string>; status: Playlist['status']; isComplete: boolean };
  };
}
