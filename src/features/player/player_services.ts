/*
 * Gathers everything that the player's code takes from its surroundings into one type, and makes
 * the hook through which components read it. The interface joins seven groups of shared services
 * with the player's own. Nearly all imports are types and vanish when the code is built, so the
 * services can refer to player modules without loading them here; only the hook's factory is
 * needed at run time.
 */
import type { i18n } from 'i18next';
import type { BackendClient } from '#core/net/backend_client.ts';
import type { EngagementEvents } from '#core/services/engagement_events.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { CatalogueServices, TitleLinks } from '#features/catalogue';
import type { FeatureHintsStore } from '#features/engagement';
import type { MetadataServices } from '#features/metadata';
import type { PlaylistServices } from '#features/playlists';
import type { PreferenceServices } from '#features/preferences';
import type { ProfileServices } from '#features/profiles';
import type { ImageServices } from '#kit/images/image_services.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ContainerExtensions } from '#provider/streams/container_extensions.ts';
import type { StreamAddresses } from '#provider/streams/stream_addresses.ts';
import type { StreamHeaders } from '#provider/streams/stream_headers.ts';
import type { StreamLocator } from '#provider/streams/stream_locator.ts';
import type { LiveTuner } from './live/live_tuner.ts';
import type { FailedStreams } from './live/quality/failed_streams.ts';
import type { LiveQuality } from './live/quality/live_quality.ts';
import type { QualityCeiling } from './live/quality/quality_ceiling.ts';
import type { MeasuredQualities } from './measured_qualities.ts';
import type { NowPlayingBridge } from './media_session/now_playing_bridge.ts';
import type { NativePlayerBridge } from './native_player_bridge.tsx';
import type { PictureInPicture } from './page/picture_in_picture.ts';
import type { PlaybackReports } from './stream/playback_reports.ts';
import type { OnlineSubtitlesService } from './subtitles/online_subtitles_service.ts';
import type { FramesWorkers } from './surface/frames_workers.ts';
import type { ChannelLanguages } from './tracks/channel_languages.ts';
import type { IntroSegmentsService } from './vod/intro_segments_service.ts';

/** The services that the player page and its parts use. */
export interface PlayerServices
  extends KitServices,
    ImageServices,
    PlaylistServices,
    MetadataServices,
    CatalogueServices,
    ProfileServices,
    PreferenceServices {
  readonly texts: i18n;
  readonly http: BackendClient;
  /**
   * The muted preview watches this and gives up its stream while something is playing.
   */
  readonly playback: PlaybackActivity;
  readonly titleLinks: TitleLinks;
  /**
   * Asked for the headers of each address that a preview's engine wants to open.
   */
  readonly streamHeaders: StreamHeaders;
  readonly streamAddresses: Pick<StreamAddresses, 'otherLiveFormats'>;
  readonly streamLocator: StreamLocator;
  readonly engagement: EngagementEvents;
  readonly featureUsage: FeatureUsageTracker;
  readonly featureHints: Pick<FeatureHintsStore, 'maybeShowFeatureHint' | 'dismissFeatureHint'>;
  readonly pictureInPicture: PictureInPicture;
  readonly framesWorkers: FramesWorkers;
  readonly liveQuality: LiveQuality;
  readonly failedStreams: FailedStreams;
  readonly qualityCeiling: QualityCeiling;
  readonly playbackReports: PlaybackReports;
  readonly channelLanguages: ChannelLanguages;
  readonly onlineSubtitles: OnlineSubtitlesService;
  readonly liveTuner: LiveTuner;
  readonly nowPlaying: NowPlayingBridge;
  readonly nativePlayer: NativePlayerBridge;
  /**
   * The player can only have an entry forgotten; this type gives it no way to look one up.
   */
  readonly containerExtensions: Pick<ContainerExtensions, 'forget'>;
  readonly measuredQualities: MeasuredQualities;
  readonly introSegments: IntroSegmentsService;
}
/**
 * The type argument is what gives callers typed services: a component can destructure just those
 * it uses, as the muted preview does with device, playback and playlists.
 */
export const usePlayerServices = servicesHook<PlayerServices>();
