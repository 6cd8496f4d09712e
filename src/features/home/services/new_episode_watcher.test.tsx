import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { startSmallProvider } from '#app/testing/small_provider.ts';
import { HOUR_MS } from '#core/days.ts';
import { addTestPlaylist } from '#local-services/testing.ts';
import { NewEpisodeWatcher } from './new_episode_watcher.ts';

/** A viewer of one series. `rewind` pretends that an earlier check found only its first episode. */
async function openWatcher() {
  const app = await renderSignedIn();
  const { services, platform, playlistId, call } = app;
  await vi.waitFor(() => expect(services.series.canTellMissing).toBe(true));
  const { seriesId, name: title, tmdbId } = services.series.items.find((series) => series.tmdbId)!;
  await services.watchProgress.saveProgress(
    {
      item: { playlistId, id: '1' },
      mediaType: 'episode',
      title,
      seriesId,
      tmdbId: tmdbId!,
      positionMs: 60_000,
      durationMs: HOUR_MS,
    },
    services.watchProgress.viewer,
  );
  const key = `new_episode_watch_v2:${playlistId}`;
  const watcher = new NewEpisodeWatcher(services);
  return {
    ...app,
    check: () => watcher.checkNewEpisodes(),
    known: () => JSON.parse(platform.preferences.getText(key) ?? '{}')[`t${tmdbId}`],
    rewind: (hoursAgo: number) =>
      platform.preferences.set(
        key,
        JSON.stringify({
          _at: new Date(Date.now() - hoursAgo * HOUR_MS),
          [`t${tmdbId}`]: { lm: 'old', s: 1, e: 1 },
        }),
      ),
    inbox: async () =>
      JSON.stringify((await call('GET /system/notifications')).data).match(/New episode[^"]*/g) ?? [],
  };
}

it('announces a later episode once, and not at the first check, too early or without the backend', async () => {
  const { check, known, rewind, inbox, weather } = await openWatcher();
  await check();
  const latest = known();
  await rewind(5.9);
  await check();
  await rewind(6.1);
  weather.on('/new-episodes', { body: '{"error":"rate_limited"}', times: 1 });
  await check();
  expect([known().lm, await inbox()]).toEqual(['old', []]);

  for (const _ of ['this device', 'another device']) {
    await rewind(6.1);
    await check();
  }
  expect([known(), await inbox()]).toEqual([
    latest,
    [`New episode in your playlist: S${latest.s} E${latest.e}`],
  ]);
});

it('saves nothing when the credentials change during a check', async () => {
  const { check, known, services } = await openWatcher();
  const fetch = vi.spyOn(services.xtream, 'fetchXtreamSeriesInfo').mockImplementation(async () => {
    services.xtream.setCredentials(null);
    return { episodes: { 1: [{ episode_num: 9 }] } };
  });
  await check();
  expect([fetch.mock.calls.length, known()]).toEqual([1, undefined]);
});

it('tells of a series of an own list by the name that it has there, and goes on with it', async () => {
  const { playlist } = await startSmallProvider({
    series: [{ id: 20, name: 'Dark (2017)', seasons: [1, 2] }],
  });
  const account = await openDemoAccount();
  const playlistId = await addTestPlaylist(account.call, playlist);
  const { services, platform } = await renderSignedIn(null, { account });
  await vi.waitFor(() => expect(services.series.canTellMissing).toBe(true));
  await services.watchProgress.saveProgress(
    {
      item: { playlistId, id: '2012' },
      mediaType: 'episode',
      title: 'Dark',
      seriesId: 20,
      seasonNumber: 1,
      episodeNumber: 2,
      positionMs: HOUR_MS,
      durationMs: HOUR_MS,
    },
    services.watchProgress.viewer,
  );
  expect(services.watchProgress.continueWatchingItems).toEqual([]);
  const before = { _at: new Date(0), s20: { lm: 'old', s: 1, e: 2 } };
  await platform.preferences.set(`new_episode_watch_v2:${playlistId}`, JSON.stringify(before));
  await new NewEpisodeWatcher(services).checkNewEpisodes();
  const next = { streamId: 2021, seasonNumber: 2, episodeNumber: 1, positionMs: 0 };
  expect(services.watchProgress.continueWatchingItems).toMatchObject([next]);
  const { notifications } = (await account.call('GET /system/notifications')).data;
  expect(notifications).toMatchObject([{ title: 'Dark', message: 'New episode in your playlist: S2 E2' }]);
  const open = vi.spyOn(services.titleLinks, 'open').mockResolvedValue();
  services.destinations.registerShell(() => {});
  await services.notificationNavigator.handleNotificationTap(notifications[0], 'inapp');
  expect(open.mock.calls).toMatchObject([['title', { kind: 'series', item: { playlistId, id: '20' } }]]);
});
