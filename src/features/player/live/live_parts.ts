/*
 * Builds the objects that open a channel page's streams and keep them playing, all around one
 * shared page state. `LiveEdge` and `LiveStream` only store that page when constructed and reach
 * the other parts through `page.parts` when a method runs, so neither needs a sibling to exist
 * first.
 */
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { AutoQuality } from './auto_quality.ts';
import { ChannelSwitch } from './channel_switch.ts';
import { FrameDropping } from './frame_dropping.ts';
import { LiveEdge } from './live_edge.ts';
import { LiveStream } from './live_stream.ts';
import { OpeningSilence } from './opening_silence.ts';
import { StallWatch } from './stall_watch.ts';

/** The parts that open channels and keep them playing. */
export interface LiveParts {
  readonly channels: ChannelSwitch;
  readonly liveEdge: LiveEdge;
  readonly liveStream: LiveStream;
  readonly openingSilence: OpeningSilence;
  readonly autoQuality: AutoQuality;
  readonly stallWatch: StallWatch;
  readonly frameDropping: FrameDropping;
}

/**
 * `satisfies` makes a missing or misspelt part a compile error here.
 */
export const createLiveParts = (page: PlayerScreenState) =>
  ({
    channels: new ChannelSwitch(page),
    liveEdge: new LiveEdge(page),
    liveStream: new LiveStream(page),
    openingSilence: new OpeningSilence(page),
    autoQuality: new AutoQuality(page),
    stallWatch: new StallWatch(page),
    frameDropping: new FrameDropping(page),
  }) satisfies LiveParts;
