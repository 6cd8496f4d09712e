export { type PreferenceServices, usePreferences } from './preference_services.ts';
export { FeatureFlags } from './services/feature_flags.ts';
export { PlayerUserAgentSettings, USER_AGENT_PRESETS } from './services/player_user_agent_settings.ts';
export { type PushAlert, type PushPreferences, PushPreferencesApi } from './services/push_preferences_api.ts';
export { TvCountryService } from './services/tv_country_service.ts';
export { CountriesStore } from './stores/countries_store.ts';
export { FeatureFlagStore } from './stores/feature_flag_store.ts';
export {
  PlaybackPreferences,
  PREFERRED_AUDIO_LANGUAGES,
  PREFERRED_SUBTITLE_LANGUAGES,
  type PreferredAudioLang,
  type PreferredSubtitleLang,
  SUBTITLE_SIZES,
  type SubtitleSize,
} from './stores/playback_preferences.ts';
