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
export const AboutPanel = lazyPage(async () => (await import('./screens/touch/about_panel.tsx')).AboutPanel);
export const AutoRefreshScreen = lazyPage(
  async () => (await import('./screens/touch/auto_refresh_screen.tsx')).AutoRefreshScreen,
);
export const CommunityPage = lazyPage(
  async () => (await import('./screens/touch/community_page.tsx')).CommunityPage,
);
export const HiddenCategoriesScreen = lazyPage(
  async () => (await import('./screens/touch/hidden_categories_screen.tsx')).HiddenCategoriesScreen,
);
export const PushPreferencesScreen = lazyPage(
  async () => (await import('./screens/touch/push_preferences_screen.tsx')).PushPreferencesScreen,
);
export const StreamQualityScreen = lazyPage(
  async () => (await import('./screens/touch/stream_quality_screen.tsx')).StreamQualityScreen,
);
export const UserAgentScreen = lazyPage(
  async () => (await import('./screens/touch/user_agent_screen.tsx')).UserAgentScreen,
);
export const TvCategoriesPanel = lazyPage(
  async () => (await import('./screens/tv/tv_categories_panel.tsx')).TvCategoriesPanel,
);
export const TvHelpPanel = lazyPage(async () => (await import('./screens/tv/tv_help_panel.tsx')).TvHelpPanel);
export const ClearHistoryScreen = lazyPage(
  async () => (await import('./screens/touch/clear_history_screen.tsx')).ClearHistoryScreen,
);
export const TvCountryScreen = lazyPage(
  async () => (await import('./screens/touch/tv_country_screen.tsx')).TvCountryScreen,
);
