import { replaces } from '#text/provider_answer.ts';
import type { Account } from '../accounts/accounts.ts';
import type { Records } from '../records.ts';
import { Household } from './household.ts';
import { type Playlist, playlistsOf, updatePlaylist } from './playlists.ts';
import {
  type ListCounts,
  type ListsRead,
  providerKey,
  ShorterList,
} from './provider_clients/provider_client.ts';

const COUNTS = ['channelCount', 'movieCount', 'seriesCount'] as const;

/**
 * Those of the numbers found that take the place of the known ones. An M3U list has been compared as a whole, so that
 * each of its numbers may also be 0.
 */
export function betterCounts(known: Partial<ListCounts>, found: ListsRead) {
  const isBetter = (name: (typeof COUNTS)[number]) =>
    found[name] !== undefined && (found.listSize !== undefined || replaces(known[name] ?? 0, found[name]));
  const counts: Partial<ListCounts> = Object.fromEntries(
    COUNTS.filter(isBetter).map((name) => [name, found[name]]),
  );
  return { counts, isWhole: COUNTS.every(isBetter) };
}

/** Called with what a reading of a playlist's lists has found, whoever needed it. */
export type KeepReading = (playlist: Playlist, found: ListsRead | ShorterList) => Promise<unknown>;

/** Stores the numbers of entries with the playlist. Does nothing once that was deleted, or leads elsewhere. */
export const keepReadingIn =
  (records: Records): KeepReading =>
  async (playlist, found) => {
    for (const key of records.keysFrom('account/')) {
      const household = new Household(records, records.get<Account>(key)!);
      const known = playlistsOf(household).find(({ id }) => id === playlist.id);
      if (!known) continue;
      if (providerKey(known) !== providerKey(playlist)) return;
      if (found instanceof ShorterList)
        return updatePlaylist(household, known.id, { shorterList: found.size });
      const { listSize } = found;
      return updatePlaylist(household, known.id, {
        ...betterCounts(known, found).counts,
        ...(listSize && { listSize, shorterList: undefined, lastUpdate: new Date().toISOString() }),
      });
    }
  };
