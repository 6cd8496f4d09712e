/*
 * Loads the search screens on demand: the dynamic imports keep their code out of this module.
 */
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const openSearch = lazyOpener(
  async () => (await import('./screens/touch/search_sheet.tsx')).openSearch,
);
export const TvSearchScreen = lazyPage(
  async () => (await import('./screens/tv/tv_search_screen.tsx')).TvSearchScreen,
);
