import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const HomeScreen = lazyPage(async () => (await import('./screens/home_screen.tsx')).HomeScreen);
export const DemoChannelsBanner = lazyPage(
  async () => (await import('./screens/demo_channels_banner.tsx')).DemoChannelsBanner,
);
export const TvHomeScreen = lazyPage(
  async () => (await import('./screens/tv/tv_home_screen.tsx')).TvHomeScreen,
);
type PreloadHomePictures = typeof import('./screens/tv/preload_home_pictures.ts').preloadHomePictures;
export const preloadHomePictures: PreloadHomePictures = async (services) =>
  (await import('./screens/tv/preload_home_pictures.ts')).preloadHomePictures(services);
