import { replaces } from '#text/provider_answer.ts';
import type { Account } from '../accounts/accounts.ts';
import type { Records } from '../records.ts';
import { Household } from './household.ts';
import { type Playlist, playlistsOf, updatePlaylist } from './playlists.ts';
import { type ListsRead, providerKey, ShorterList } from './provider_clients/provider_client.ts';

const COUNTS = ['channelCount', 'movieCount', 'seriesCount'] as const;

/** Called with what a reading of a playlist's lists has found, whoever needed it. */
export type KeepReading = (playlist: Playlist, found: ListsRead | ShorterList) => Promise<unknown>;

/**
 * Stores the numbers of entries with the playlist. An M3U list has been compared as a whole, so that each of its
 * numbers may also be 0. Does nothing once the playlist was deleted, or leads elsewhere.
 */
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
      const isBetter = (name: (typeof COUNTS)[number]) =>
        found[name] !== undefined && (listSize !== undefined || replaces(known[name], found[name]));
      return updatePlaylist(household, known.id, {
        ...Object.fromEntries(COUNTS.filter(isBetter).map((name) => [name, found[name]])),
        ...(listSize && { listSize, shorterList: undefined, lastUpdate: new Date().toISOString() }),
      });
    }
  };
