export {
  MeScreen,
  MyFavouritesPage,
  showFavouritesScreen,
  showTvWatchLater,
  showWatchLater,
} from './pages.ts';
