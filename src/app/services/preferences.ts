import {
  CountriesProvider,
  FeatureFlagProvider,
  FeatureFlags,
  PlaybackPreferences,
  PlayerUserAgentSettings,
  type PreferenceServices,
  TvCountryService,
} from '#features/preferences';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends PreferenceServices {}
}

export default {
  playerUserAgent: ({ platform }) => new PlayerUserAgentSettings(platform.preferences),
  playbackPreferences: ({ platform }) => new PlaybackPreferences(platform.preferences),
  featureFlags: ({ platform, http, session, userState, foreground }) => {
    const service = new FeatureFlags(http, platform.preferences, () => session.hasSession());
    const featureFlags = new FeatureFlagProvider(service);
    userState.onReset('settings', () => featureFlags.clearFeatureFlags());
    foreground.onReturn(() => featureFlags.loadFeatureFlags());
    return featureFlags;
  },
  countries({ platform: { preferences }, http, session, environment, texts, userState }) {
    const service = new TvCountryService({
      http,
      preferences,
      isSignedIn: () => session.hasSession(),
      flagsUrl: `${environment.apiBaseUrl}/flags`,
    });
    const countries = new CountriesProvider(service, () => texts.language);
    userState.onReset('settings', () => countries.resetCountries());
    return countries;
  },
} satisfies Builders<PreferenceServices>;
