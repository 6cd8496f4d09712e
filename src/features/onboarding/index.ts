export type { OnboardingServices } from './onboarding_services.ts';
export {
  OnboardingScreen,
  openProfileTasteWizard,
  openTvTeamsPage,
  PostRegistrationFlow,
  TvPostRegFlow,
} from './pages.ts';
export { OnboardingStateService } from './services/onboarding_state_service.ts';
export { OnboardingStore } from './services/onboarding_store.ts';
export { OnboardingTracker } from './services/onboarding_tracker.ts';
