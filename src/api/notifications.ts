import type { Aliases, DateTime, Int, Maybe } from './contract.ts';

export interface Inbox {
  notifications: Notification[];
  unreadCount: Int;
}
export interface Notification {
  id: string;
  /**
   * PLAYLIST_OFFLINE, PLAYLIST_ONLINE, PLAYLIST_WARNING, MATCH_STARTING, MATCH_FINISHED, CONTENT_AVAILABLE,
   * CONTENT_LATE_ARRIVAL, EPISODE_AVAILABLE, RECOMMENDATION or REACTIVATION
   */
  type: string;
  title: string;
  message: string;
  metadata?: Maybe<NotificationFacts>;
  isRead: boolean;
  createdAt: DateTime;
}
export interface NotificationFacts {
  deepLink?: Maybe<DeepLink>;
  profileId?: Maybe<string>;
  /** Devices announce a match that is about to start in a banner with these. */
  teams?: Maybe<string>;
  channelName?: Maybe<string>;
  minutesUntil?: Maybe<Int>;
}
/** Where a tap leads. */
export type DeepLink =
  | { screen: 'media_detail'; params: LinkedTitle }
  | { screen: 'playlist_detail'; params: { playlistId: string; playlistName?: Maybe<string> } }
  | { screen: 'live_channel'; params: { streamId: string; channelName?: Maybe<string> } }
  | { screen: 'settings_language' | 'event_detail'; params?: Maybe<object> };
export interface LinkedTitle {
  /** "tmdb_lookup_" and a TMDB id. */
  itemId: string;
  type?: Maybe<'movie' | 'series'>;
  title?: Maybe<string>;
  imageUrl?: Maybe<string>;
  /** These two find a title that has no TMDB id. */
  playlistId?: Maybe<string>;
  streamId?: Maybe<string>;
}

/** The `data` of a pushed message, which also has a title and a body. */
export interface PushedData extends Aliases<'metadata'> {
  notificationId: string;
  notificationType: string;
  profileId?: string;
  /** A `DeepLink` as JSON. */
  deepLink: string;
}

export interface NotificationCalls {
  'GET /system/notifications': { data: Inbox };
  'PATCH /system/notifications/:id/read': object;
  'PATCH /system/notifications/read-all': object;
  /** Messages are pushed to this device from now on. Only 200 counts as registered. */
  'POST /push/register': {
    body: {
      fcmToken: string;
      deviceId: string;
      platform: string;
      deviceName: string | null;
      deviceType: string | null;
    };
  };
  'DELETE /push/unregister': { query: { deviceId: string } };
}
