import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const OnboardingScreen = lazyPage(
  async () => (await import('./screens/onboarding_screen.tsx')).OnboardingScreen,
);
export const PostRegistrationFlow = lazyPage(
  async () => (await import('./screens/touch/post_registration_flow.tsx')).PostRegistrationFlow,
);
export const TvPostRegFlow = lazyPage(
  async () => (await import('./screens/tv/tv_post_reg_flow.tsx')).TvPostRegFlow,
);
export const openProfileTasteWizard = lazyOpener(
  async () => (await import('./screens/touch/profile_taste_wizard.tsx')).openProfileTasteWizard,
);
export const openTvTeamsPage = lazyOpener(
  async () => (await import('./screens/tv/tv_teams_step.tsx')).openTvTeamsPage,
);
