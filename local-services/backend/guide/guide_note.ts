import { stableNumber } from '#text/stable_number.ts';
import type { Household } from '../household.ts';
import { findPlaylist, type Playlist, readingKey } from '../playlists.ts';

/** What an account remembers of a playlist's guides. The programmes are in a store of their own. */
interface GuideNote {
  /** Nothing here counts for the address that a playlist had before. */
  reading: number;
  at: number;
  /** The server tells of single channels, so that its guide of all is not read. */
  isByChannel?: boolean;
  hasProgrammes?: boolean;
}

const nameOf = (playlist: Playlist) => `playlist/${playlist.id}/list-guide`;

/** Names a playlist as it is read now, without its login: names in a store are not encrypted. */
export const readingNumber = (playlist: Playlist) => stableNumber(readingKey(playlist));

export function guideNoteOf(household: Household, playlist: Playlist) {
  const note = household.get<GuideNote>(nameOf(playlist));
  return note?.reading === readingNumber(playlist) ? note : undefined;
}

/** Whether the server has to be asked for the programmes of each channel. */
export const isGuideByChannel = (household: Household, playlist: Playlist) =>
  guideNoteOf(household, playlist)?.isByChannel === true;

/** Whether the programmes of a playlist have been read from a whole guide. */
export const hasListGuide = (household: Household, playlist: Playlist) =>
  guideNoteOf(household, playlist)?.hasProgrammes === true;

/** Throws once the playlist was deleted. */
export function noteGuide(
  household: Household,
  playlist: Playlist,
  facts: Pick<GuideNote, 'isByChannel' | 'hasProgrammes'>,
) {
  findPlaylist(household, playlist.id);
  const note: GuideNote = { reading: readingNumber(playlist), at: Date.now(), ...facts };
  return household.put(nameOf(playlist), note);
}

/** Earlier versions kept the programmes with the account. */
export const removeEarlierGuides = (household: Household) =>
  household.removeFrom('playlist/', (name) => name.includes('/list-guide/'));
