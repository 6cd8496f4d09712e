import type { DateTime, Int, Maybe } from './contract.ts';

/** A programme of the guide, in plain text. */
export interface Programme {
  id?: Maybe<string>;
  title: string;
  description: string;
  /**
   * With the time zone that the provider writes its times in: a replay is asked for by the provider's own
   * clock, which is read from here.
   */
  start: DateTime;
  end: DateTime;
  channelId?: Maybe<string>;
}

/**
 * A wish for the guide that a device can read at the provider, for backends that cannot. It may stand as
 * `deviceEpg` in the data of the feed, the search, the agenda and the live events. The device sends the
 * channels whose category or name fits one of the patterns, which are regular expressions, or that are
 * called as in `preferNames`.
 */
export interface DeviceGuideWish {
  wanted: true;
  playlistId: string;
  /** At most 80. */
  maxChannels: Int;
  /** For each channel, at most 12. */
  maxProgrammes: Int;
  /** In seconds, from 300 to 86,400. */
  refreshAfterS: Int;
  /** At most 60 patterns of 200 characters. */
  categoryPatterns?: string[];
  namePatterns?: string[];
  /** At most 80 names of 80 characters. */
  preferNames?: string[];
}

export interface FavouriteChannel {
  channelKey: string;
}
export interface RecentChannel {
  streamId: Int;
  channelKey?: Maybe<string>;
}
export interface TrendingChannel {
  key: string;
  viewers: Int;
}

/** Live television. Favourite and recent channels are the profile's own. */
export interface LiveCalls {
  /**
   * By stream id. A channel that the provider did not answer for is left out; an
   * empty list means no programmes.
   */
  'POST /player/live/epg/batch': {
    body: {
      streamIds: readonly Int[];
      /**
       * The keys of the same channels, in the same order. Providers give the ids away. Only playlists that say
       * `takesChannelKeys` are asked with them.
       */
      channelKeys?: readonly string[];
    };
    data: { epg: Record<string, Programme[]> };
  };
  /** The programmes that can be replayed, the latest first. */
  'GET /player/live/epg/:id/past': { data: { programs: Programme[] } };
  /** The answer to a `DeviceGuideWish`, of at most 491,520 bytes. */
  'POST /live/device-epg': {
    query: { country: string; tz: string };
    body: {
      playlistId: string;
      collectedAt: DateTime;
      channels: readonly {
        streamId: Int;
        /** Only for playlists that say `takesChannelKeys`. */
        channelKey?: string;
        name: string;
        category: string;
        programmes: readonly {
          title: string;
          description?: Maybe<string>;
          start: DateTime;
          stop: DateTime;
        }[];
      }[];
    };
  };

  /**
   * Favourite channels are known by the key of their name, so that they survive a change of the playlist: in
   * lower case, without words for the quality, and with blanks, "_", "-" and bars as one blank. The backend
   * computes it from the name by the same rule (`src/text/channels/stored_key.ts`).
   */
  'GET /player/live/favorites': { data: { favorites: FavouriteChannel[] } };
  'POST /player/live/favorites': {
    body: {
      channelName: string;
      logoUrl?: Maybe<string>;
      categoryId?: Maybe<string>;
      epgChannelId?: Maybe<string>;
    };
    data: { channelKey: string };
  };
  'DELETE /player/live/favorites/:key': object;
  /** Of the active playlist, the latest first. The key finds a channel that the provider has renumbered. */
  'GET /player/live/recent': {
    query: { limit?: Int };
    data: { channels: RecentChannel[] };
  };
  /** What is being watched now. The keys are those of `src/text/channels/sent_key.ts`. */
  'GET /explorer/live-trending': { data: { channels: TrendingChannel[] } };
}
