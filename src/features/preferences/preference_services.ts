import { servicesHook } from '#kit/services_context.ts';
import type { PlayerUserAgentSettings } from './services/player_user_agent_settings.ts';
import type { PushPreferencesApi } from './services/push_preferences_api.ts';
import type { CountriesStore } from './stores/countries_store.ts';
import type { FeatureFlagStore } from './stores/feature_flag_store.ts';
import type { PlaybackPreferences } from './stores/playback_preferences.ts';

export interface PreferenceServices {
  readonly playerUserAgent: PlayerUserAgentSettings;
  readonly playbackPreferences: PlaybackPreferences;
  readonly featureFlags: FeatureFlagStore;
  readonly pushPreferences: PushPreferencesApi;
  readonly countries: CountriesStore;
}
export const usePreferences = servicesHook<PreferenceServices>();
