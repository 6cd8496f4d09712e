import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { MissingPlayer } from './missing_player.ts';
import { OtherDevices } from './other_devices.tsx';
import { PlaybackErrors } from './playback_errors.ts';
import { SleepTimer } from './sleep_timer.ts';
import { VideoReadiness } from './video_readiness.ts';

/** The parts that channels and films share. */
export interface StreamParts {
  readonly videoReadiness: VideoReadiness;
  readonly playbackErrors: PlaybackErrors;
  readonly missingPlayer: MissingPlayer;
  readonly otherDevices: OtherDevices;
  readonly sleep: SleepTimer;
}

export const createStreamParts = (page: PlayerScreenState) =>
  ({
    videoReadiness: new VideoReadiness(page),
    playbackErrors: new PlaybackErrors(page),
    missingPlayer: new MissingPlayer(page),
    otherDevices: new OtherDevices(page),
    sleep: new SleepTimer(page),
  }) satisfies StreamParts;
