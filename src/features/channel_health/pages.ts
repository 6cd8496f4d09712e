import { lazyOpener } from '#kit/navigation/lazy_page.tsx';

export const openChannelHealth = lazyOpener(
  async () => (await import('./screens/channel_health_screen.tsx')).openChannelHealth,
);
