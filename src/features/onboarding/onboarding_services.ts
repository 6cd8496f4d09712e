import type { AppLanguage } from '#core/services/app_language.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { OnboardingStateService } from './services/onboarding_state_service.ts';
import type { OnboardingStore } from './services/onboarding_store.ts';

export interface OnboardingServices {
  readonly onboarding: OnboardingStore;
  readonly onboardingState: OnboardingStateService;
}
export const useOnboarding = servicesHook<OnboardingServices & { readonly appLanguage: AppLanguage }>();
