/*
 * Holds the logic that both pickers share: it reads the profiles from the store, refreshes them on
 * mounting, handles going back and takes a chosen profile through the transition screen.
 * `selectedId` is the lock for that sequence, set by the first choice and released only if the
 * switch does not succeed.
 */
import { useEffect, useState } from 'react';
import { pause } from '#core/wait_at_most.ts';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useProfiles } from '../profile_services.ts';
import type { Profile } from '../services/profile.ts';
import { ProfileTransition } from './profile_transition.tsx';

export const MOST_PROFILES = 5;
/** The time for the chosen tile's animation. */
const SELECTION_MS = 400;
const transitionRoute = { ...fadeInRoute, enterMs: 300 };

/**
 * What the pickers of both layouts share. `onComplete` leaves the picker, and is told
 * whether a profile was chosen.
 */
export function useProfilePicker(onComplete: (isSwitched: boolean) => void) {
  const { profiles, featureUsage } = useProfiles();
  const screen = useScreen();
  const list = useNotifier(profiles, (p) => p.profileList);
  // An empty list without an error counts as loading, so the first render, before the refresh has
  // begun, gives a spinner and not the error panel.
  const isLoading = useNotifier(profiles, (p) => p.isLoading || (p.profileList.length === 0 && !p.hasError));
  const canLeave = useNotifier(profiles, (p) => p.active !== null);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  const [isComplete, setIsComplete] = useState(false);
  useEffect(() => {
    featureUsage.markFeatureUsed('profiles');
    // Another device may have made or deleted one.
    void profiles.bootstrap();
  }, [profiles, featureUsage]);
  useBackInterceptor(() => {
    if (!selectedId) onComplete(false);
    return true;
  }, canLeave);

  async function select(profile: Profile) {
    if (selectedId) return;
    setSelectedId(profile.id);
    await pause(SELECTION_MS);
    // The screen may have closed during the 400 ms, and nothing should be pushed from it then.
    if (!screen.isMounted()) return;
    const isSwitched = await screen.navigator.push<boolean>(
      <ProfileTransition profile={profile} />,
      transitionRoute,
    );
    // Going back from the transition gives no result, which releases the lock just as false does.
    if (!isSwitched) return setSelectedId(null);
    setIsComplete(true);
    onComplete(true);
  }
  return {
    list,
    isLoading,
    canLeave,
    selectedId,
    isComplete,
    select,
    reload: () => void profiles.bootstrap(),
  };
}
