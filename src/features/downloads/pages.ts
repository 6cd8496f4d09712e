import { createElement } from 'react';
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';

const DownloadsScreen = lazyPage<object>(
  async () => (await import('./screens/downloads_screen.tsx')).DownloadsScreen,
);
export const OfflinePage = lazyPage(async () => (await import('./screens/offline_page.tsx')).OfflinePage);
export const showDownloadActionsSheet = lazyOpener(
  async () => (await import('./screens/download_actions_sheet.tsx')).showDownloadActionsSheet,
);
export const ensureDownloadDisclaimer = lazyOpener(
  async () => (await import('./screens/download_disclaimer_dialog.tsx')).ensureDownloadDisclaimer,
);

export const openDownloadsScreen = ({ navigator }: ScreenContext) =>
  void navigator.push(createElement(DownloadsScreen), fadeInRoute);
