import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const OnboardingScreen = lazyPage(
  async () => (await import('./screens/onboarding_screen.tsx')).OnboardingScreen,
);
