import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const LanguageScreen = lazyPage(
  async () => (await import('./screens/language_screen.tsx')).LanguageScreen,
);
export const TvPlaybackPanel = lazyPage(
  async () => (await import('./screens/tv/tv_playback_panel.tsx')).TvPlaybackPanel,
);
export const TvSettingsScreen = lazyPage(
  async () => (await import('./screens/tv/tv_settings_screen.tsx')).TvSettingsScreen,
);
export const DownloadSettingsPage = lazyPage(
  async () => (await import('./screens/download_settings_page.tsx')).DownloadSettingsPage,
);
