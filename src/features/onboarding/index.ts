export type { OnboardingServices } from './onboarding_services.ts';
export {
  OnboardingScreen,
  openProfileTasteWizard,
  openTvTeamsPage,
  PostRegistrationFlow,
  TvPostRegFlow,
} from './pages.ts';
export { OnboardingMemory } from './services/onboarding_memory.ts';
export { OnboardingStateService } from './services/onboarding_state_service.ts';
export { OnboardingTracker } from './services/onboarding_tracker.ts';
export { isFollow, UnsentPicks } from './services/unsent_picks.ts';
export { offeredTasteSteps } from './services/wizard_steps.ts';
