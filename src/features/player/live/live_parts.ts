import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { AutoQuality } from './auto_quality.ts';
import { ChannelSwitch } from './channel_switch.ts';
import { FrameDropping } from './frame_dropping.ts';
import { LiveEdge } from './live_edge.ts';
import { LiveStream } from './live_stream.ts';
import { OpeningSilence } from './opening_silence.ts';
import { OtherDevices } from './other_devices.tsx';
import { PlaybackErrors } from './playback_errors.ts';
import { StallWatch } from './stall_watch.ts';
import { VideoReadiness } from './video_readiness.ts';

/** The parts that open channels, keep them playing and explain their failures. */
export interface LiveParts {
  readonly channels: ChannelSwitch;
  readonly liveEdge: LiveEdge;
  readonly liveStream: LiveStream;
  readonly openingSilence: OpeningSilence;
  readonly videoReadiness: VideoReadiness;
  readonly autoQuality: AutoQuality;
  readonly stallWatch: StallWatch;
  readonly playbackErrors: PlaybackErrors;
  readonly frameDropping: FrameDropping;
  readonly otherDevices: OtherDevices;
}

export const createLiveParts = (page: PlayerScreenState) =>
  ({
    channels: new ChannelSwitch(page),
    liveEdge: new LiveEdge(page),
    liveStream: new LiveStream(page),
    openingSilence: new OpeningSilence(page),
    videoReadiness: new VideoReadiness(page),
    autoQuality: new AutoQuality(page),
    stallWatch: new StallWatch(page),
    playbackErrors: new PlaybackErrors(page),
    frameDropping: new FrameDropping(page),
    otherDevices: new OtherDevices(page),
  }) satisfies LiveParts;
