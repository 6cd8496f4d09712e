import type { DeviceRecord } from '#core/device_facts.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import type { AppLanguage } from '#core/services/app_language.ts';
import type { Destinations } from '#core/services/destinations.ts';
import type { Offers } from '#core/services/offers.ts';
import type { FollowSuggestion } from '#features/agenda';
import type { FavouritesService } from '#features/library';
import type { PlaylistMatchingService } from '#features/metadata';
import type { ProfileStore } from '#features/profiles';
import { servicesHook } from '#kit/services_context.ts';
import type { OnboardingMemory } from './services/onboarding_memory.ts';
import type { OnboardingStateService } from './services/onboarding_state_service.ts';
import type { OnboardingTracker } from './services/onboarding_tracker.ts';
import type { SetupWorkParts } from './services/setup_work.ts';
import type { UnsentPicks } from './services/unsent_picks.ts';
import type { TasteTarget } from './stores/taste_picks.ts';

export interface OnboardingServices {
  readonly onboarding: OnboardingMemory;
  readonly onboardingState: OnboardingStateService;
  readonly onboardingTracker: OnboardingTracker;
  readonly playlistMatching: PlaylistMatchingService;
  readonly unsentPicks: UnsentPicks;
  /** Saves for a profile other than the active one, whose state it never touches. */
  readonly actAsProfile: (profileId: string) => {
    taste: TasteTarget;
    /** The application's services, with those for follows replaced. */
    services: object;
    /** Resolves to whether the profile follows it now. */
    follow: (request: FollowSuggestion) => Promise<boolean>;
    syncCalendar: () => Promise<unknown>;
  };
}
export const useOnboarding = servicesHook<OnboardingServices & { readonly appLanguage: AppLanguage }>();

/** What the set-up wizards read. */
export const useSetUp = servicesHook<
  OnboardingServices &
    SetupWorkParts & {
      readonly device: DeviceRecord;
      readonly http: BackendClient;
      readonly destinations: Destinations;
      readonly offers: Offers;
      readonly profiles: ProfileStore;
      readonly favouritesService: FavouritesService;
    }
>();
