import { useEffect, useState } from 'react';
import type { CatalogueServices } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMood } from '../mood_services.ts';
import type { MoodPickItem, MoodRequest } from '../services/mood_pick.ts';
import { MoodPicks } from '../stores/mood_picks.ts';

/** Asks once, for the request that the screen was opened with. */
export function useMoodPicks(request: MoodRequest, surface: 'phone' | 'tv') {
  const context = useMood();
  const [provider] = useState(() => new MoodPicks(context, request, surface));
  useEffect(() => {
    void provider.start();
    return () => provider.stop();
  }, [provider]);
  return {
    provider,
    state: useNotifier(provider, (picks) => picks.state),
    picks: useNotifier(provider, (picks) => picks.picks),
    playlistMatch: useNotifier(provider, (picks) => picks.playlistMatch),
    isRerollLocked: useNotifier(provider, (picks) => picks.isRerollLocked),
    open: (pick: MoodPickItem) => void context.titleLinks.open('title', { ...pick, includesHidden: true }),
  };
}

export const isInPlaylistPick = (
  matcher: CatalogueServices['catalogueMatcher'],
  { isAvailableInPlaylist, kind, title, tmdbId, year }: MoodPickItem,
) =>
  matcher.isInActivePlaylist({
    isAvailableInPlaylist,
    kind,
    title,
    tmdbId,
    year: year ?? null,
  });
