export { CountriesProvider } from './providers/countries_provider.ts';
export { FeatureFlagProvider } from './providers/feature_flag_provider.ts';
export {
  PlaybackPreferences,
  type PreferredAudioLang,
  type PreferredSubtitleLang,
  SUBTITLE_SIZES,
  type SubtitleSize,
} from './providers/playback_preferences.ts';
export { offerLanguageInvite } from './screens/language_invite.ts';
export { APP_LANGUAGES, LanguageScreen } from './screens/language_screen.tsx';
export { SettingsHome } from './screens/settings_home.tsx';
export type { SettingsPage, SettingsPageName, SettingsPages } from './screens/settings_pages.ts';
export { openSettingsDestination, SettingsSubpage } from './screens/settings_subpage.tsx';
export { MeActionTile, SettingsSectionHeader, TileDivider } from './screens/tiles.tsx';
export { TvPlaybackPanel } from './screens/tv/tv_playback_panel.tsx';
export { TvSettingsScreen } from './screens/tv/tv_settings_screen.tsx';
export type {
  TvSettingsHost,
  TvSettingsSection,
  TvSettingsSectionName,
  TvSettingsSections,
} from './screens/tv/tv_settings_sections.ts';
export { FeatureFlags } from './services/feature_flags.ts';
export { PlayerUserAgentSettings } from './services/player_user_agent_settings.ts';
export { TvCountryService } from './services/tv_country_service.ts';
export { type SettingsServices, useSettings } from './settings_services.ts';
