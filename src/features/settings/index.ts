export {
  AboutPanel,
  AutoRefreshScreen,
  ClearHistoryScreen,
  CommunityPage,
  DownloadSettingsPage,
  HiddenCategoriesScreen,
  LanguageScreen,
  PushPreferencesScreen,
  StreamQualityScreen,
  TvCategoriesPanel,
  TvCountryScreen,
  TvHelpPanel,
  TvPlaybackPanel,
  TvSettingsScreen,
  UserAgentScreen,
} from './pages.ts';
export { APP_LANGUAGES } from './screens/app_languages.ts';
export { offerLanguageInvite } from './screens/language_invite.ts';
export { openSettingsPage } from './screens/open_settings_page.tsx';
export { SettingsHome, SettingsRow } from './screens/settings_home.tsx';
export type { SettingsPageName, SettingsPages } from './screens/settings_pages.ts';
export type { TvSettingsSectionName, TvSettingsSections } from './screens/tv/tv_settings_sections.ts';
export type { SettingsServices } from './settings_services.ts';
