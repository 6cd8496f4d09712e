/*
 * Defers the next-up screen and its opener to dynamic imports, made on demand.
 */
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const NextUpScreen = lazyPage(
  async () => (await import('../next_up/next_up_screen.tsx')).NextUpScreen,
);
export const openNextUpPage = lazyOpener(
  async () => (await import('../next_up/next_up_page.tsx')).openNextUpPage,
);
