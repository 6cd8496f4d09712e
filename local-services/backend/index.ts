/*
 * Assembles the backend's Hono application from the route groups of the features and fixes the
 * order in which a request meets them. A request passes the limit on its body, then the groups
 * that need no account, then sign-in and `noteDevice`, then the groups for signed-in accounts, and
 * last a catch-all that refuses it. Errors thrown on the way end up in `refuse`.
 */
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import type * as Api from '#api/index.ts';
import { calendarRoutes } from './calendar/index.ts';
import { reminderRoutes } from './calendar/reminders.ts';
import { refuse, type SignedIn, signedIn } from './calls.ts';
import { catalogueRoutes } from './catalogue.ts';
import { FreeConnections } from './channel_health/free_connections.ts';
import { pinnedChannelRoutes } from './channel_health/pin_routes.ts';
import { channelScanRoutes } from './channel_health/scan_routes.ts';
import { demoChannelRoutes } from './demo/demo_channels.ts';
import { introSegmentRoutes } from './demo/intro_segments.ts';
import { subtitleFileRoutes, subtitleRoutes } from './demo/subtitles.ts';
import { deviceGuideRequest, deviceGuideRoutes } from './device_guide.ts';
import { type FeedPart, feedRoutes } from './explorer/feed_routes.ts';
import { itemRoutes } from './explorer/item_routes.ts';
import { matchingRoutes } from './explorer/matching_routes.ts';
import { moodRoutes } from './explorer/mood_routes.ts';
import { peopleRoutes } from './explorer/people_routes.ts';
import { platformRoutes } from './explorer/platform_routes.ts';
import { portalTitleRoutes } from './explorer/portal_titles.ts';
import { searchRoutes } from './explorer/search_routes.ts';
import { feedbackRoutes, LARGEST_FEEDBACK_BYTES } from './feedback.ts';
import { markRoutes } from './library/mark_routes.ts';
import { progressRoutes } from './library/progress_routes.ts';
import { suggestionRoutes } from './library/suggestion_routes.ts';
import { contentSpeedRoutes } from './monitoring/content_speed.ts';
import { deviceRoutes, noteDevice } from './monitoring/devices.ts';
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
import { type ServedBy, together } from './routes.ts';
import { publicSettingRoutes, settingRoutes } from './settings.ts';
import { sportsEventRoutes } from './sports/event_routes.ts';
import { sportsFeedPart } from './sports/feed_part.ts';
import { followRoutes } from './sports/follows.ts';
import { imageProxyRoutes } from './sports/image_proxy.ts';
import { publicStartRoutes, startRoutes } from './start.ts';

const LARGEST_BODY_BYTES = 4_000_000;

/** The application's own backend, below "/api": one file for the calls of each feature. */
export function backendRoutes(parts: BackendParts) {
  // Throws instead of returning a response, so that `refuse` shapes this answer like other
  // refusals.
  const tooLarge = () => {
    throw new Refused(400, 'Too large', { code: 'VALIDATION_ERROR' });
  };
  /** Features that add members to the home's feed. */
  const feedParts: FeedPart[] = [deviceGuideRequest, sportsFeedPart(parts)];
  // One instance for the whole backend: `playingRoutes` receives it and `freeConnections` is built
  // on it. With an instance each, the two would not see the same devices.
  const playing = new PlayingDevices();
  const freeConnections = new FreeConnections(playing, parts.lines);
  // Groups mounted behind sign-in. The type check below reads the types of this list and of
  // `open`, so a call of `Api.Calls` that neither list serves breaks the build. A group put in the
  // wrong one of the two lists still compiles.
  const own = [
    deviceRoutes(),
    startRoutes(parts),
    profileRoutes(),
    playlistRoutes(parts),
    healthRoutes(parts),
    channelScanRoutes(freeConnections, parts.lists),
    pinnedChannelRoutes(parts.lists),
    libraryAnalyticsRoutes(parts.lists),
    contentSpeedRoutes(parts),
    catalogueRoutes(parts),
    deviceGuideRoutes(),
    playingRoutes(playing, freeConnections, parts),
    introSegmentRoutes(parts.demoAddress),
    subtitleRoutes(parts.demoAddress),
    markRoutes(parts),
    progressRoutes(parts),
    followRoutes(parts),
    sportsEventRoutes(parts),
    suggestionRoutes(parts),
    reminderRoutes(parts.notifier),
    calendarRoutes(parts),
    settingRoutes(),
    notificationRoutes(),
    newEpisodeRoutes(parts),
    feedbackRoutes(),
    feedRoutes(parts, feedParts),
    itemRoutes(parts),
    moodRoutes(parts),
    peopleRoutes(parts),
    platformRoutes(parts),
    searchRoutes(parts),
    matchingRoutes(parts),
    portalTitleRoutes(),
    parts.televisions.routes(),
  ];
  // Mounted before `signedIn` runs, so these handlers cannot count on anything that it puts into
  // the context.
  const open = [
    publicStartRoutes(),
    publicSettingRoutes(),
    imageProxyRoutes(),
    demoChannelRoutes(parts.demoChannels),
    parts.televisions.publicRoutes(),
  ];
  // The compiler names here the calls that no route serves.
  void ({} satisfies Record<Exclude<keyof Api.Calls, ServedBy<typeof own | typeof open>>, never>);

  // The order of this chain matters, because Hono runs matching middleware and handlers in the
  // order of registration. A group moved above `signedIn` would answer without an account, and one
  // moved below the catch-all would not be reached.
  return (
    new Hono<SignedIn>()
      .onError(refuse)
      .use((context, next) => {
        // Compares the end of the path, so a prefix in front of it makes no difference.
        const maxSize = context.req.path.endsWith('/feedback') ? LARGEST_FEEDBACK_BYTES : LARGEST_BODY_BYTES;
        // The limiter is built per request, since its size depends on the path.
        return bodyLimit({ maxSize, onError: tooLarge })(context, next);
      })
      .route('/', together(...open))
      .route('/', subtitleFileRoutes())
      .use(signedIn(parts.accounts, parts.records), noteDevice)
      .route('/', together(...own))
      // Clients would take a non-JSON response for an outage.
      .all('*', () => {
        throw new Refused(404, 'No such call', { code: 'NOT_FOUND' });
      })
  );
}
