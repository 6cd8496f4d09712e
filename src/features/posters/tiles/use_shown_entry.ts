import { type CatalogueTitle, knownTitle } from '#features/catalogue';
import { useShownTitle } from '#features/metadata';
import { usePosters } from '../poster_services.ts';

/** What to draw of a title of the active playlist. */
export function useShownEntry(entry: CatalogueTitle, options?: Parameters<typeof useShownTitle>[1]) {
  const { films } = usePosters();
  return useShownTitle(knownTitle(entry, films.activePlaylistId ?? ''), options);
}
