import { servicesHook } from '#kit/services_context.ts';
import type { CountriesProvider } from './providers/countries_provider.ts';
import type { FeatureFlagProvider } from './providers/feature_flag_provider.ts';
import type { PlaybackPreferences } from './providers/playback_preferences.ts';
import type { PlayerUserAgentSettings } from './services/player_user_agent_settings.ts';

export interface PreferenceServices {
  readonly playerUserAgent: PlayerUserAgentSettings;
  readonly playbackPreferences: PlaybackPreferences;
  readonly featureFlags: FeatureFlagProvider;
  readonly countries: CountriesProvider;
}
export const usePreferences = servicesHook<PreferenceServices>();
