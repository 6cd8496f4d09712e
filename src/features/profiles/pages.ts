import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const ProfileSelection = lazyPage(
  async () => (await import('./screens/profile_selection.tsx')).ProfileSelection,
);
