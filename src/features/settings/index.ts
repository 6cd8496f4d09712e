export { FeatureFlagProvider } from './providers/feature_flag_provider.ts';
export { PlaybackPreferences } from './providers/playback_preferences.ts';
export type { SettingsPage, SettingsPageName, SettingsPages } from './screens/settings_pages.ts';
export { FeatureFlags } from './services/feature_flags.ts';
export { PlayerUserAgentSettings } from './services/player_user_agent_settings.ts';
export { type SettingsServices, useSettings } from './settings_services.ts';
