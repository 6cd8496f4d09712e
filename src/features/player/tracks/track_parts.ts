import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** What the page needs to play in the languages that the viewer chose. */
// biome-ignore lint/suspicious/noEmptyInterface: the memory of tracks joins here
export interface TrackParts {}

export const createTrackParts = (_page: PlayerScreenState) =>
  ({}) satisfies TrackParts & Record<string, PlayerPart>;
