import { lazyOpener } from '#kit/navigation/lazy_page.tsx';

export const openNotificationsSheet = lazyOpener(
  async () => (await import('./screens/notifications_screen.tsx')).openNotificationsSheet,
);
