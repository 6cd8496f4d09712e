import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ProfileProvider } from './providers/profile_provider.ts';
import type { ProfileSwitcher } from './providers/profile_switcher.ts';

export interface ProfileServices {
  readonly profiles: ProfileProvider;
  readonly profileSwitcher: ProfileSwitcher;
}
export const useProfiles = servicesHook<ProfileServices & { readonly featureUsage: FeatureUsageTracker }>();
