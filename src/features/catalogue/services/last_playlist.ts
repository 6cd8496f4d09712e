/*
 * Keeps one pair of user and playlist in the preferences as a single text, so that both parts are
 * written and removed together.
 */
import type { Preferences } from '#platform/platform.ts';

/** "USER|PLAYLIST" */
const LAST_PLAYLIST = 'catalogue_last_playlist';

export interface LastPlaylist {
  userId: string;
  playlistId: string;
}

/** Returns the user and playlist that were last active on this device. */
export function lastPlaylist(preferences: Preferences): LastPlaylist | null {
  // Nothing stored, or an empty part as in "ada|", gives null instead of half a pair.
  const [userId, playlistId] = preferences.getText(LAST_PLAYLIST)?.split('|') ?? [];
  return userId && playlistId ? { userId, playlistId } : null;
}

export async function rememberLastPlaylist(preferences: Preferences, { userId, playlistId }: LastPlaylist) {
  const last = `${userId}|${playlistId}`;
  // An unchanged pair is not written again.
  if (preferences.getText(LAST_PLAYLIST) !== last) await preferences.set(LAST_PLAYLIST, last);
}

export const forgetLastPlaylist = (preferences: Preferences) => preferences.remove(LAST_PLAYLIST);
