import { servicesHook } from '#kit/services_context.ts';
import type { CountriesProvider } from './providers/countries_provider.ts';
import type { FeatureFlagProvider } from './providers/feature_flag_provider.ts';
import type { PlaybackPreferences } from './providers/playback_preferences.ts';
import type { PlayerUserAgentSettings } from './services/player_user_agent_settings.ts';
import type { PushPreferencesApi } from './services/push_preferences_api.ts';

export interface PreferenceServices {
  readonly playerUserAgent: PlayerUserAgentSettings;
  readonly playbackPreferences: PlaybackPreferences;
  readonly featureFlags: FeatureFlagProvider;
  readonly pushPreferences: PushPreferencesApi;
  readonly countries: CountriesProvider;
}
export const usePreferences = servicesHook<PreferenceServices>();
