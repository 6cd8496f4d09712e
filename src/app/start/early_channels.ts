import { cacheKey } from '#core/storage/cache_type.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { type ListUnderWay, readListHere } from '#core/storage/urgent_list.ts';
import type { Platform } from '#platform/platform.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { storedForms } from '#sources/catalogue/stored_forms.ts';
// Not by its index: all the feature would come along, and this runs while that is still being loaded.
import { lastPlaylist } from '../../features/catalogue/services/last_playlist.ts';

/** The channels that were watched last. Whether they are still wanted is asked when they are taken. */
export function readChannelsEarly({
  files,
  preferences,
}: Pick<Platform, 'files' | 'preferences'>): ListUnderWay<LiveChannel> | null {
  const last = lastPlaylist(preferences);
  if (!last) return null;
  const path = new CatalogueFolder(files).catalogFilePath(cacheKey('playerLiveChannels', last.playlistId));
  const items = readListHere(files, path, storedForms.channels);
  // Whoever takes them hears of it; without a file nobody does.
  items.catch(() => {});
  return { path, items };
}
