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

const LISTS = ['channelCount', 'movieCount', 'seriesCount'] as const;
type List = (typeof LISTS)[number];

/**
 * What the answers of a reading change. `counts` has the lists that take the place of the known ones, and `answered`
 * also those that the provider refuses. An M3U list has been compared as a whole, so each of its numbers may also be 0.
 */
export function readAnswers(known: ListsRead, found: ListsRead) {
  const counts: Partial<ListCounts> = {};
  const answered: List[] = [];
  for (const list of LISTS) {
    const [before, answer] = [Number(known[list]) || 0, found[list]];
    if (answer === undefined) continue;
    const isNew = answer !== 'refused' && (found.listSize !== undefined || replaces(before, answer));
    if (isNew) counts[list] = answer;
    if (isNew || answer === 'refused') answered.push(list);
  }
  return { counts, answered };
}

/** What a reading changes in the stored playlist. */
export function changesBy(known: Playlist, found: ListsRead): Partial<Playlist> {
  const { counts, answered } = readAnswers(known, found);
  const earlier = known.lastUpdate === null ? (known.answeredLists ?? []) : [];
  const all = LISTS.filter((list) => answered.includes(list) || earlier.includes(list));
  return all.length === LISTS.length
    ? { ...counts, answeredLists: undefined, lastUpdate: new Date().toISOString() }
    : { ...counts, ...(known.lastUpdate === null && { answeredLists: all }) };
}

/** Called with what a reading of a playlist's lists has found, whoever needed it. */
export type KeepReading = (playlist: Playlist, found: ListsRead | ShorterList) => Promise<unknown>;

/** Stores with the playlist what its lists have answered. Does nothing once that was deleted, or leads elsewhere. */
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
        ...changesBy(known, found),
        ...(listSize && { listSize, shorterList: undefined }),
      });
    }
  };
