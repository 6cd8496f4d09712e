/*
 * Builds the three parts of one player page that deal with audio and subtitles. All are given the
 * same page state, through which `TrackMemory` reaches the external subtitles as
 * `page.parts.externalSubtitles`.
 */
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { ExternalSubtitles } from '../subtitles/external_subtitles.ts';
import { TrackDelays } from './track_delays.ts';
import { TrackMemory } from './track_memory.ts';

/** The parts of the player page that handle audio and subtitles. */
export interface TrackParts {
  readonly externalSubtitles: ExternalSubtitles;
  readonly tracks: TrackMemory;
  readonly delays: TrackDelays;
}

export const createTrackParts = (page: PlayerScreenState) =>
  ({
    externalSubtitles: new ExternalSubtitles(page),
    tracks: new TrackMemory(page),
    delays: new TrackDelays(page),
  }) satisfies TrackParts;
