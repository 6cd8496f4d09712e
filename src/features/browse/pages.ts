import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const CatalogBrowserScreen = lazyPage(
  async () => (await import('./screens/browser/catalog_browser_screen.tsx')).CatalogBrowserScreen,
);
