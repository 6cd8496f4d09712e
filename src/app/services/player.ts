import { EngagementEvents } from '#core/services/engagement_events.ts';
import {
  ChannelLanguages,
  eraseTrackDelays,
  FailedStreams,
  FramesWorkers,
  IntroSegmentsService,
  LiveQuality,
  LiveTuner,
  MeasuredQualities,
  NativePlayerBridge,
  NetworkCost,
  NowPlayingBridge,
  OnlineSubtitlesService,
  PictureInPicture,
  PlaybackReports,
  QualityCeiling,
} from '#features/player';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';
import { choicesOwner } from '../viewer.ts';

interface PlayerBuilt {
  readonly engagement: EngagementEvents;
  readonly pictureInPicture: PictureInPicture;
  readonly framesWorkers: FramesWorkers;
  readonly networkCost: NetworkCost;
  readonly qualityCeiling: QualityCeiling;
  readonly failedStreams: FailedStreams;
  readonly liveQuality: LiveQuality;
  readonly measuredQualities: MeasuredQualities;
  readonly playbackReports: PlaybackReports;
  readonly channelLanguages: ChannelLanguages;
  readonly liveTuner: LiveTuner;
  readonly nowPlaying: NowPlayingBridge;
  readonly nativePlayer: NativePlayerBridge;
  readonly introSegments: IntroSegmentsService;
  readonly onlineSubtitles: OnlineSubtitlesService;
}
declare module '../services.ts' {
  interface Services extends PlayerBuilt {}
}

export default {
  engagement: () => new EngagementEvents(),
  pictureInPicture: () => new PictureInPicture(),
  framesWorkers: ({ platform }) => new FramesWorkers(platform),
  networkCost: ({ platform, environment }) => new NetworkCost(platform, environment),
  qualityCeiling: ({ platform }) => new QualityCeiling(platform.preferences),
  failedStreams: ({ playlists }) => new FailedStreams(() => playlists.activePlaylist?.id),
  liveQuality: ({ platform: { preferences }, networkCost, qualityCeiling, failedStreams, http, session }) =>
    new LiveQuality({
      failedStreams,
      preferences,
      network: networkCost,
      ceiling: qualityCeiling,
      scopeId: () => choicesOwner({ http, session }),
    }),
  measuredQualities: ({ platform, playlists }) =>
    new MeasuredQualities(platform.preferences, () => playlists.activePlaylist?.id),
  playbackReports: ({ http, clientHealth, playlists }) =>
    new PlaybackReports({
      http,
      health: clientHealth,
      activePlaylistId: () => playlists.activePlaylist?.id ?? null,
    }),
  channelLanguages: ({ platform: { preferences }, http, session }) =>
    new ChannelLanguages({
      preferences,
      scopeId: () => choicesOwner({ http, session }),
    }),
  onlineSubtitles: ({ http, platform }) => new OnlineSubtitlesService(http, platform),
  nowPlaying: ({ platform }) => new NowPlayingBridge(platform.channel('com.korvello.now_playing')),
  nativePlayer: (services) => new NativePlayerBridge(services),
  introSegments: ({ http }) => new IntroSegmentsService(http),
  liveTuner: (services) => new LiveTuner(services),
} satisfies Builders<PlayerBuilt>;

export const lifeCycle: LifeCycle = {
  resetForPlaylist: ({ nativePlayer }) => nativePlayer.cancelOpening(),
  resetForProfile: ({ nativePlayer }) => nativePlayer.cancelOpening(),
  // The small window can outlive its page, and would go on playing the stream of the user who left.
  resetForAccount: [
    ({ pictureInPicture }) => pictureInPicture.close(),
    ({ onlineSubtitles }) => onlineSubtitles.forgetFiles(),
    ({ measuredQualities }) => measuredQualities.erase(),
    ({ platform }) => eraseTrackDelays(platform.preferences),
  ],
};
