export { LiveTuner } from './live/live_tuner.ts';
export { FailedStreams } from './live/quality/failed_streams.ts';
export { LiveQuality } from './live/quality/live_quality.ts';
export { QualityCeiling } from './live/quality/quality_ceiling.ts';
export { MeasuredQualities } from './measured_qualities.ts';
export { NowPlayingBridge } from './media_session/now_playing_bridge.ts';
export { NativePlayerBridge } from './native_player_bridge.tsx';
export { openPlayer } from './page/open_player.tsx';
export { PictureInPicture } from './page/picture_in_picture.ts';
export type {
  EpisodeLaunch,
  FilmLaunch,
  PlayerLaunch,
  VodLaunch,
} from './page/player_launch.ts';
export { MutedPreview, openTrailer, PlayerScreen, SubtitlesAccountPage } from './pages.ts';
export { type PlayerServices, usePlayerServices } from './player_services.ts';
export { useMutedPreview } from './preview/use_muted_preview.tsx';
export { NetworkCost } from './stream/network_cost.ts';
export { PlaybackReports } from './stream/playback_reports.ts';
export { OnlineSubtitlesService } from './subtitles/online_subtitles_service.ts';
export { FramesWorkers } from './surface/frames_workers.ts';
export type { PictureRectangle } from './surface/picture.ts';
export { VideoSurface } from './surface/video_surface.tsx';
export { ChannelLanguages } from './tracks/channel_languages.ts';
export { eraseTrackDelays } from './tracks/track_delays.ts';
export { episodeSubtitle } from './vod/episode_cursor.ts';
export { IntroSegmentsService } from './vod/intro_segments_service.ts';
export { descriptiveLabel, qualityOfSize, seriesQuality } from './vod/version_rules.ts';
