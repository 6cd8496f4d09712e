import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const ExplorerScreen = lazyPage(
  async () => (await import('./screens/explorer_screen.tsx')).ExplorerScreen,
);
export const DemoChannelsBanner = lazyPage(
  async () => (await import('./screens/demo_channels_banner.tsx')).DemoChannelsBanner,
);
