import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PlaybackErrors } from './playback_errors.ts';
import { VideoReadiness } from './video_readiness.ts';

/** What the page needs to open channels, to keep them going and to say why they fail. */
export interface LiveParts {
  readonly videoReadiness: VideoReadiness;
  readonly playbackErrors: PlaybackErrors;
}

export const createLiveParts = (page: PlayerScreenState) =>
  ({
    videoReadiness: new VideoReadiness(page),
    playbackErrors: new PlaybackErrors(page),
  }) satisfies LiveParts & Record<string, PlayerPart>;
