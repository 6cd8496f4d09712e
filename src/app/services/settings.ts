import {
  FeatureFlagProvider,
  FeatureFlags,
  PlaybackPreferences,
  PlayerUserAgentSettings,
  type SettingsServices,
} from '../../features/settings/index.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends SettingsServices {}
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
} satisfies Builders<SettingsServices>;
