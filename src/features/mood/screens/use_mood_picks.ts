import { useEffect, useState } from 'react';
import { linkToBackendTitle } from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import type { RowForm } from '#kit/images/choose_picture.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMood } from '../mood_services.ts';
import type { MoodRequest } from '../services/mood_pick.ts';
import { type LeadPicture, MoodPicks } from '../stores/mood_picks.ts';

/** Asks once, for the request that the screen was opened with. */
export function useMoodPicks(
  request: MoodRequest,
  surface: 'phone' | 'tv',
  leadPicture: (form: RowForm) => LeadPicture,
) {
  const context = useMood();
  const [store] = useState(() => new MoodPicks(context, request, surface, leadPicture));
  useEffect(() => {
    void store.start();
    return () => store.stop();
  }, [store]);
  return {
    store,
    state: useNotifier(store, (picks) => picks.state),
    picks: useNotifier(store, (picks) => picks.picks),
    isUnsorted: useNotifier(store, (picks) => picks.isUnsorted),
    form: useNotifier(store, (picks) => picks.form),
    isLeadPictured: useNotifier(store, (picks) => picks.isLeadPictured),
    playlistMatch: useNotifier(store, (picks) => picks.playlistMatch),
    isRerollLocked: useNotifier(store, (picks) => picks.isRerollLocked),
    open: (pick: BackendTitle) => void context.titleLinks.open('title', linkToBackendTitle(pick)),
  };
}
