import { useEffect, useState } from 'react';
import { linkToBackendTitle } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMood } from '../mood_services.ts';
import type { MoodRequest } from '../services/mood_pick.ts';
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
    open: (pick: BackendTitle) => void context.titleLinks.open('title', linkToBackendTitle(pick)),
  };
}
