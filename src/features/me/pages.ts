import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const MeScreen = lazyPage(async () => (await import('./screens/me_screen.tsx')).MeScreen);
export const MyFavouritesPage = lazyPage(
  async () => (await import('./screens/my_favourites_page.tsx')).MyFavouritesPage,
);
export const showTvWatchLater = lazyOpener(
  async () => (await import('./screens/tv_watch_later_page.tsx')).showTvWatchLater,
);
export const showWatchLater = lazyOpener(
  async () => (await import('./screens/watch_later_page.tsx')).showWatchLater,
);
export const showFavouritesScreen = lazyOpener(
  async () => (await import('./screens/favourites/favourites_screen.tsx')).showFavouritesScreen,
);
