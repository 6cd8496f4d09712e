import type { DateTime, Int, Maybe } from './contract.ts';

export interface Notification {
  id: string;
  /**
   * PLAYLIST_OFFLINE, PLAYLIST_ONLINE, PLAYLIST_WARNING, MATCH_STARTING, MATCH_FINISHED, CONTENT_AVAILABLE,
   * CONTENT_LATE_ARRIVAL, EPISODE_AVAILABLE, RECOMMENDATION or REACTIVATION
   */
  type: string;
  title: string;
  message: string;
  metadata?: Maybe<{ deepLink?: Maybe<DeepLink>; profileId?: Maybe<string> }>;
  isRead: boolean;
  createdAt: DateTime;
}
/** Where a tap leads. */
export interface DeepLink {
  /**
   * media_detail with {itemId, title?, type?, imageUrl?}, and with {playlistId, streamId} for a title without a TMDB id;
   * playlist_detail with {playlistId, playlistName?}, live_channel with {streamId, channelName?}, settings_language or
   * event_detail
   */
  screen: string;
  params?: object;
}

export interface NotificationCalls {
  'GET /system/notifications': { data: { notifications: Notification[]; unreadCount: Int } };
  'PATCH /system/notifications/:id/read': object;
  'PATCH /system/notifications/read-all': object;
  /**
   * A pushed message has a title, a body, and `data` of texts only: `notificationId`, `notificationType`, `profileId` and
   * `deepLink`, the last one as JSON. Only 200 counts as registered.
   */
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
