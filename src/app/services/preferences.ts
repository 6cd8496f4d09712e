import {
  CountriesStore,
  FeatureFlagStore,
  FeatureFlags,
  PlaybackPreferences,
  PlayerUserAgentSettings,
  type PreferenceServices,
  PushPreferencesApi,
  TvCountryService,
} from '#features/preferences';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends PreferenceServices {}
}

export default {
  playerUserAgent: ({ platform }) => new PlayerUserAgentSettings(platform.preferences),
  playbackPreferences: ({ platform }) => new PlaybackPreferences(platform.preferences),
  featureFlags: ({ platform, http, session }) =>
    new FeatureFlagStore(new FeatureFlags(http, platform.preferences, () => session.hasSession())),
  pushPreferences: ({ http, session }) => new PushPreferencesApi(http, () => session.hasSession()),
  countries({ platform: { preferences }, http, session, environment, appLanguage }) {
    const service = new TvCountryService({
      http,
      preferences,
      isSignedIn: () => session.hasSession(),
      flagsUrl: `${environment.apiBaseUrl}/flags`,
    });
    return new CountriesStore(service, () => appLanguage.code);
  },
} satisfies Builders<PreferenceServices>;

export const lifeCycle: LifeCycle = {
  loadAtStart: [
    { step: 'personalData', load: ({ countries }) => countries.loadTvCountry(), isOptional: true },
    { step: 'finalize', load: ({ featureFlags }) => featureFlags.loadFeatureFlags(), isOptional: true },
  ],
  reloadAfter: [
    {
      subjects: ['language'],
      reload: ({ pushPreferences, appLanguage }) => pushPreferences.syncLanguageToBackend(appLanguage.code),
    },
    // The names of the countries, if they have been needed.
    {
      subjects: ['language'],
      reload: ({ countries }) => countries.countries.length > 0 && countries.ensureCountriesLoaded(),
    },
  ],
  refreshOnReturn: ({ featureFlags }) => featureFlags.loadFeatureFlags(),
  resetForAccount: [
    ({ featureFlags }) => featureFlags.clearFeatureFlags(),
    ({ countries }) => countries.reset(),
  ],
};
