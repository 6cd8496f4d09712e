export { MeScreen, showFavouritesScreen } from './pages.ts';
