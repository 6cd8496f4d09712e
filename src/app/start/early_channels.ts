import { cacheKey } from '#core/storage/cache_type.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { type ListUnderWay, readListHere } from '#core/storage/stored_items.ts';
import type { Platform } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { storedForms } from '#provider/catalogue/stored_forms.ts';
// Imported directly: the feature's index would pull in the whole feature, which is
// still loading when this runs.
import { lastPlaylist } from '../../features/catalogue/services/last_playlist.ts';

/** Starts reading the channels of the last playlist. The consumer checks whether they are still wanted. */
export function readChannelsEarly({
  files,
  preferences,
}: Pick<Platform, 'files' | 'preferences'>): ListUnderWay<LiveChannel> | null {
  const last = lastPlaylist(preferences);
  if (!last) return null;
  const path = new CatalogueFolder(files).catalogueFilePath(cacheKey('playerLiveChannels', last.playlistId));
  const list = readListHere(files, path, storedForms.channel);
  // The consumer handles the failure; this only prevents an unhandled rejection when there is no consumer.
  list.catch(() => {});
  return { path, list };
}
