import { withTmdbId } from '#features/catalogue';
import { useShownEntry } from '#features/posters';
import type { HubEntry } from '../../hub_data/hub.ts';

export const useShownHubEntry = (
  { entry, tmdbId }: HubEntry,
  options?: Parameters<typeof useShownEntry>[1],
) => useShownEntry(withTmdbId(entry, tmdbId), options);
