import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const CatalogueBrowserScreen = lazyPage(
  async () => (await import('./screens/browser/catalogue_browser_screen.tsx')).CatalogueBrowserScreen,
);
