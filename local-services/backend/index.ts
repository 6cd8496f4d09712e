import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { calendarRoutes } from './calendar/index.ts';
import { answer, refuse, type SignedIn, signedIn } from './calls.ts';
import { catalogueRoutes } from './catalogue.ts';
import { pinnedChannelRoutes } from './channel_health/pin_routes.ts';
import { channelScanRoutes } from './channel_health/scan_routes.ts';
import { introSegmentRoutes } from './demo/intro_segments.ts';
import { publicSubtitleRoutes, subtitleRoutes } from './demo/subtitles.ts';
import { deviceGuideRequest, deviceGuideRoutes } from './device_guide.ts';
import type { FeedPart } from './explorer/feed_routes.ts';
import { explorerRoutes } from './explorer/index.ts';
import { favouriteSuggestionRoutes } from './favourite_suggestions.ts';
import { feedbackRoutes, LARGEST_FEEDBACK_BYTES } from './feedback.ts';
import { libraryRoutes } from './library.ts';
import { contentSpeedRoutes } from './monitoring/content_speed.ts';
import { deviceRoutes } from './monitoring/devices.ts';
import { healthRoutes } from './monitoring/health_routes.ts';
import { libraryAnalyticsRoutes } from './monitoring/library_routes.ts';
import { notificationRoutes } from './notifications/inbox_routes.ts';
import { newEpisodeRoutes } from './notifications/new_episodes.ts';
import type { BackendParts } from './parts.ts';
import { playingRoutes } from './playing.ts';
import { PlayingDevices } from './playing_devices.ts';
import { playlistRoutes } from './playlist_routes.ts';
import { profileRoutes } from './profiles.ts';
import { Refused } from './refused.ts';
import { publicSettingRoutes, settingRoutes } from './settings.ts';
import { sportsEventRoutes } from './sports/event_routes.ts';
import { sportsFeedPart } from './sports/feed_part.ts';
import { followRoutes } from './sports/follows.ts';
import { imageProxyRoutes } from './sports/image_proxy.ts';
import { publicStartRoutes, startRoutes } from './start.ts';

const LARGEST_BODY_BYTES = 4_000_000;

/** The application's own backend, below "/api": one file for the calls of each feature. */
export function backendRoutes(parts: BackendParts) {
  const tooLarge = () => {
    throw new Refused(400, 'Too large', { code: 'VALIDATION_ERROR' });
  };
  /** Features that add members to the home's feed. */
  const feedParts: FeedPart[] = [deviceGuideRequest, sportsFeedPart(parts)];
  const playing = new PlayingDevices();
  const own = new Hono<SignedIn>()
    .use(signedIn(parts.accounts, parts.records))
    .route('/', deviceRoutes())
    .route('/', startRoutes(parts))
    .route('/', profileRoutes())
    .route('/', playlistRoutes(parts))
    .route('/', healthRoutes(parts))
    .route('/', channelScanRoutes(playing))
    .route('/', pinnedChannelRoutes())
    .route('/', libraryAnalyticsRoutes())
    .route('/', contentSpeedRoutes(parts))
    .route('/', catalogueRoutes(parts))
    .route('/', deviceGuideRoutes())
    .route('/', playingRoutes(playing))
    .route('/', introSegmentRoutes(parts.demoAddress))
    .route('/', subtitleRoutes(parts.demoAddress))
    .route('/', libraryRoutes(parts))
    .route('/', followRoutes(parts))
    .route('/', sportsEventRoutes(parts))
    .route('/', favouriteSuggestionRoutes(parts))
    .route('/', calendarRoutes(parts))
    .route('/', settingRoutes())
    .route('/', notificationRoutes())
    .route('/', newEpisodeRoutes(parts))
    .route('/', feedbackRoutes())
    .route('/', explorerRoutes(parts, feedParts))
    .route('/', parts.televisions.routes());
  return (
    new Hono()
      .onError(refuse)
      .use((context, next) => {
        const maxSize = context.req.path.endsWith('/feedback') ? LARGEST_FEEDBACK_BYTES : LARGEST_BODY_BYTES;
        return bodyLimit({ maxSize, onError: tooLarge })(context, next);
      })
      .route('/', publicStartRoutes())
      .route('/', publicSettingRoutes())
      .route('/', publicSubtitleRoutes())
      .route('/', imageProxyRoutes())
      .get('/player/demo/channels', (context) => answer(context, { channels: parts.demoChannels() }))
      .route('/', parts.televisions.publicRoutes())
      .route('/', own)
      // Clients would take a non-JSON response for an outage.
      .all('*', () => {
        throw new Refused(404, 'No such call', { code: 'NOT_FOUND' });
      })
  );
}
