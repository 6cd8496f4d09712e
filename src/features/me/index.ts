export { MeScreen, showFavouritesScreen, showTvWatchLater } from './pages.ts';
