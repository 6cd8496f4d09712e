import { useShownTitle } from '#features/metadata';
import { episodeTextOf, titleOfDownload } from '../rules/wanted_download.ts';
import type { DownloadEntry } from '../services/download_entry.ts';

/**
 * What all screens call the film or series, and the episode, with its poster. The name keeps its line while it is looked
 * up. Episodes have pictures of their own.
 */
export function useShownDownload(entry: DownloadEntry) {
  const { name, posterUrl } = useShownTitle(titleOfDownload(entry));
  return {
    name: name === null ? '\u00a0' : name + episodeTextOf(entry),
    posterUrl: (entry.kind === 'movie' ? posterUrl : entry.posterUrl) ?? null,
  };
}
