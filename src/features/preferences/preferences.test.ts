import { afterAll, beforeAll, expect, it } from 'vitest';
import { openDevice } from '#app/testing/open_device.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { FeatureFlagStore, FeatureFlags, PlaybackPreferences, PlayerUserAgentSettings } from './index.ts';

let services: Services;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
  platform = await createTestPlatform();
});
afterAll(() => Promise.all([services.close(), platform.dispose()]));

it.each([
  [undefined, '', 'TiviMate/4.5.0'],
  ['vlc', '', 'VLC/3.0.20 LibVLC/3.0.20'],
  ['gone', '', 'TiviMate/4.5.0'],
  ['custom', 'Télé  Box ★ ', 'Tele Box'],
  ['custom', '★', 'TiviMate/4.5.0'],
])('with the preset %s and "%s" providers see "%s"', async (preset, custom, userAgent) => {
  const settings = new PlayerUserAgentSettings(platform.preferences);
  if (preset) await settings.saveUserAgentPreset(preset);
  await settings.saveCustomUserAgent(custom);
  expect(settings.effectiveUserAgent()).toBe(userAgent);
});

it('plays as the viewer likes it, and as usual where he chose nothing known', async () => {
  const { preferences } = platform;
  const playback = new PlaybackPreferences(preferences);
  const usual = {
    subtitleSize: 'm',
    preferredAudioLang: 'auto',
    preferredSubtitleLang: 'off',
    defaultSleepMinutes: 0,
  };
  expect(playback).toMatchObject(usual);
  await preferences.set('subtitle_size', 'huge');
  await preferences.set('playback_pref_default_sleep_min', 45);
  expect(playback).toMatchObject({ ...usual, defaultSleepMinutes: 45 });
  const stored = playback.setSubtitleSize('xl');
  expect(playback.subtitleSize).toBe('xl');
  await stored;
});

it('shows the last known flags while the backend cannot be asked', async () => {
  const { auth, http, session, platform } = await openDevice(services.settings);
  const isSignedIn = () => session.hasSession();
  const flags = new FeatureFlagStore(new FeatureFlags(http, platform.preferences, isSignedIn));
  let changes = 0;
  flags.subscribe(() => changes++);
  await auth.register('ada@example.org', 'correct horse');
  const body = '{"success":true,"data":{"flags":{"ENABLE_PLAYER":"yes","NEW":true}}}';
  services.weather.on('/feature-flags', { body, times: 2 });
  await flags.loadFeatureFlags();
  await flags.loadFeatureFlags();
  expect(flags.flags).toEqual({ ENABLE_PLAYER: false, NEW: true });
  expect(changes).toBe(1);
  services.weather.on('/feature-flags', { status: 500 });
  flags.clearFeatureFlags();
  await flags.loadFeatureFlags();
  expect(flags.flags).toEqual({ ENABLE_PLAYER: false, NEW: true });
});
