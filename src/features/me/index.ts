export { MeScreen, MyFavouritesPage, showFavouritesScreen, showTvWatchLater } from './pages.ts';
