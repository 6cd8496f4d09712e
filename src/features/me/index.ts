export { MeScreen, showFavoritesScreen } from './pages.ts';
