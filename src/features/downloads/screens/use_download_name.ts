import { useShownTitle } from '#features/metadata';
import { episodeTextOf, titleOfDownload } from '../rules/wanted_download.ts';
import type { DownloadEntry } from '../services/download_entry.ts';

/**
 * What all screens call the film or series, and the episode. It keeps its line while the name is looked up.
 */
export function useDownloadName(entry: DownloadEntry) {
  const { name } = useShownTitle(titleOfDownload(entry));
  return name === null ? '\u00a0' : name + episodeTextOf(entry);
}
