import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const MeScreen = lazyPage(async () => (await import('./screens/me_screen.tsx')).MeScreen);
export const showFavoritesScreen = lazyOpener(
  async () => (await import('./screens/favorites/favorites_screen.tsx')).showFavoritesScreen,
);
