import type { TitleLook } from '#core/titles.ts';
import { withTmdbId } from '#features/catalogue';
import { useShownEntry } from '#features/posters';
import type { HubEntry } from '../../hub_data/hub.ts';

export const useShownHubEntry = (
  { entry, tmdbId }: HubEntry,
  options?: Parameters<typeof useShownEntry>[1],
) => useShownEntry(withTmdbId(entry, tmdbId), options);

/** What a hero draws of an entry. `providedBackdrop` is what the provider tells with a film's details. */
export function useHeroLook(entry: HubEntry, providedBackdrop: string | null | undefined = null): TitleLook {
  const shown = useShownHubEntry(entry, { isWide: !entry.backdropUrl });
  return {
    name: entry.title,
    posterUrl: shown.posterUrl ?? entry.posterUrl,
    backdropUrl: entry.backdropUrl || (shown.backdropUrl === null ? providedBackdrop : shown.backdropUrl),
  };
}
