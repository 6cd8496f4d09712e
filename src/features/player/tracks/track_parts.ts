import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { TrackDelays } from './track_delays.ts';
import { TrackMemory } from './track_memory.ts';

/** What the page needs to play in the languages that the viewer chose. */
export interface TrackParts {
  readonly tracks: TrackMemory;
  readonly delays: TrackDelays;
}

export const createTrackParts = (page: PlayerScreenState) =>
  ({ tracks: new TrackMemory(page), delays: new TrackDelays(page) }) satisfies TrackParts;
