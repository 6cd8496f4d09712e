import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ProfileStore } from './stores/profile_store.ts';
import type { ProfileSwitcher } from './stores/profile_switcher.ts';

export interface ProfileServices {
  readonly profiles: ProfileStore;
  readonly profileSwitcher: ProfileSwitcher;
  /** A screen of a later feature. It resolves when that has closed. */
  readonly profileLinks: { openTasteWizard(screen: ScreenContext, profileId: string): Promise<unknown> };
}
export const useProfiles = servicesHook<ProfileServices & { readonly featureUsage: FeatureUsageTracker }>();
