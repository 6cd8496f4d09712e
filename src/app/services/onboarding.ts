import { type OnboardingServices, OnboardingStateService, OnboardingStore } from '#features/onboarding';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends OnboardingServices {}
}

export default {
  onboarding: ({ platform }) => new OnboardingStore(platform.preferences),
  onboardingState: ({ platform: { preferences }, session, http, reachability }) =>
    new OnboardingStateService({ preferences, session, http, reachability }),
} satisfies Builders<OnboardingServices>;
