import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const LiveTvScreen = lazyPage(
  async () => (await import('./screens/touch/live_tv_screen.tsx')).LiveTvScreen,
);
export const TvLiveScreen = lazyPage(
  async () => (await import('./screens/tv/tv_live_screen.tsx')).TvLiveScreen,
);
