import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { startSmallProvider } from '#app/testing/small_provider.ts';
import { HOUR_MS } from '#core/days.ts';
import { pathTo } from '#core/net/path_to.ts';
import { EpisodeLists } from '#features/catalogue';
import { addTestPlaylist } from '#local-services/testing.ts';
import { seriesDetailFromJson } from '#provider/catalogue/series_detail.ts';
import { NewEpisodeWatcher } from './new_episode_watcher.ts';

/** A viewer of one series. `rewind` pretends that an earlier check found only its first episode. */
async function openWatcher() {
  const app = await renderSignedIn();
  const { services, platform, playlistId, call } = app;
  await vi.waitFor(() => expect(services.series.canTellMissing).toBe(true));
  const { id: seriesId, name: title, tmdbId } = services.series.items.find((series) => series.tmdbId)!;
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
  const key = `new_episode_watch_v2:${playlistId}:${services.http.currentProfileId}`;
  const watcher = new NewEpisodeWatcher(services);
  return {
    ...app,
    check: () => watcher.checkNewEpisodes(),
    known: () => JSON.parse(platform.preferences.getText(key) ?? '{}')[`s${seriesId}`],
    rewind: (hoursAgo: number) =>
      platform.preferences.set(
        key,
        JSON.stringify({
          _at: new Date(Date.now() - hoursAgo * HOUR_MS),
          // Where earlier versions put it.
          [`t${tmdbId}`]: { lm: 'old', s: 1, e: 1, t: tmdbId, sid: seriesId },
        }),
      ),
    inbox: async (profileId = '') => {
      const { data } = await call('GET /system/notifications', undefined, { 'X-Profile-Id': profileId });
      return JSON.stringify(data).match(/New episode[^"]*/g) ?? [];
    },
  };
}

it('announces a later episode once, and not at the first check, too early or without the backend', async () => {
  const { check, known, rewind, inbox, weather, services, playlistId } = await openWatcher();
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

  // Another profile is told of it, too, and also once.
  const { id: kidId } = (await services.profiles.createProfile('Kid'))!;
  const kid = services.http.forProfile(kidId);
  const items = [{ tmdbId: latest.t, season: latest.s, episode: latest.e }];
  for (const _ of [1, 2])
    await kid.post(pathTo('/playlists/:id/new-episodes', { id: playlistId }), { items });
  expect([await inbox(), await inbox(kidId)]).toEqual([[expect.anything()], [expect.anything()]]);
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

it('announces nothing when seasons that a provider files as one are told apart', async () => {
  const { check, known, rewind, inbox, services } = await openWatcher();
  const episodes = { 1: ['S01E01', 'S02E01', 'S02E02'].map((title, at) => ({ id: at + 1, title })) };
  vi.spyOn(services.xtream, 'fetchXtreamSeriesInfo').mockResolvedValue({ episodes });
  await rewind(7);
  await check();
  expect([known(), await inbox()]).toEqual([expect.objectContaining({ s: 2, e: 2 }), []]);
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
  const before = { _at: new Date(0), s20: { lm: 'old', s: 1, e: 2, sid: 20 } };
  await platform.preferences.set(`new_episode_watch_v2:${playlistId}`, JSON.stringify(before));
  await new NewEpisodeWatcher(services).checkNewEpisodes();
  // A profile that is made today gets none of these notes.
  expect(platform.preferences.getText(`new_episode_watch_v2:${playlistId}`)).toBeUndefined();
  const next = { streamId: 2021, seasonNumber: 2, episodeNumber: 1, positionMs: 0 };
  expect(services.watchProgress.continueWatchingItems).toMatchObject([next]);
  const { notifications } = (await account.call('GET /system/notifications')).data;
  expect(notifications).toMatchObject([{ title: 'Dark', message: 'New episode in your playlist: S2 E2' }]);
  const open = vi.spyOn(services.titleLinks, 'open').mockResolvedValue();
  services.destinations.registerShell({ open: () => {}, has: () => true });
  await services.notificationNavigator.handleNotificationTap(notifications[0], 'inapp');
  expect(open.mock.calls).toMatchObject([['title', { kind: 'series', item: { playlistId, id: '20' } }]]);
});

it('announces only what is new when the provider has exchanged the numbers of two series', async () => {
  const [dark, coast] = [
    { name: 'Dark', releaseDate: '2017-12-01', seasons: [1] },
    { name: 'Coast', releaseDate: '2011-04-17', seasons: [1, 2, 3] },
  ];
  const provider = await startSmallProvider({
    series: [
      { id: 20, ...dark },
      { id: 30, ...coast },
    ],
  });
  const account = await openDemoAccount();
  const playlistId = await addTestPlaylist(account.call, provider.playlist);
  const { services } = await renderSignedIn(null, { account });
  const { series, watchProgress } = services;
  await vi.waitFor(() => expect(series.canTellMissing).toBe(true));
  for (const [seriesId, title, id, seasonNumber, year] of [
    [20, 'Dark', '2012', 1, 2017],
    [30, 'Coast', '3032', 3, 2011],
  ] as const)
    await watchProgress.saveProgress(
      {
        ...{
          item: { playlistId, id },
          mediaType: 'episode',
          title,
          seriesId,
          seasonNumber,
          episodeNumber: 2,
        },
        ...{ positionMs: HOUR_MS, durationMs: HOUR_MS, year },
      },
      watchProgress.viewer,
    );
  const watcher = new NewEpisodeWatcher(services);
  await watcher.checkNewEpisodes();
  expect(watchProgress.continueWatchingItems).toEqual([]);

  provider.series = [
    { id: 30, ...dark, seasons: [1, 2] },
    { id: 20, ...coast },
  ];
  await series.loadItems({ force: true });
  await series.titlesIndexed();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * HOUR_MS });
  await watcher.checkNewEpisodes();
  expect(watchProgress.continueWatchingItems).toMatchObject([
    { title: 'Dark', seasonNumber: 2, episodeNumber: 1 },
  ]);
  vi.useRealTimers();
  const { notifications } = (await account.call('GET /system/notifications')).data;
  expect(notifications).toMatchObject([{ title: 'Dark', message: 'New episode in your playlist: S2 E2' }]);
});

it('tells two profiles that take turns of their own new episodes, also of a series that both follow', async () => {
  const listed = (seasons: number[]) =>
    ['Dark', 'Coast', 'Harbour'].map((name, at) => ({ id: 20 + at, name, seasons }));
  const provider = await startSmallProvider({ series: listed([1]) });
  const account = await openDemoAccount();
  const playlistId = await addTestPlaylist(account.call, provider.playlist);
  const { services } = await renderSignedIn(null, { account });
  const { series, watchProgress, profiles, profileSwitcher, http } = services;
  await vi.waitFor(() => expect(series.canTellMissing).toBe(true));
  const watcher = new NewEpisodeWatcher(services);
  const main = http.currentProfileId!;
  const kid = (await profiles.createProfile('Kid'))!.id;
  const takeTurns = async (look: (profileId: string) => unknown) => {
    for (const profileId of [main, kid]) {
      // Resolves when all features have loaded the profile's data. Indexing the series may take longer.
      expect(await profileSwitcher.switchProfile(profileId)).toBe(true);
      await vi.waitFor(() => expect(series.canTellMissing).toBe(true));
      await look(profileId);
    }
  };
  await takeTurns(async (profileId) => {
    for (const { id, name } of listed([1])
      .slice(profileId === main ? 0 : 1)
      .slice(0, 2))
      await watchProgress.saveProgress(
        {
          item: { playlistId, id: `${id}12` },
          mediaType: 'episode',
          title: name,
          seriesId: id,
          seasonNumber: 1,
          episodeNumber: 2,
          positionMs: HOUR_MS,
          durationMs: HOUR_MS,
        },
        watchProgress.viewer,
      );
    await watcher.checkNewEpisodes();
    expect(watchProgress.continueWatchingItems).toEqual([]);
  });

  provider.series = listed([1, 2]);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * HOUR_MS });
  const told: unknown[] = [];
  for (const _ of ['new', 'known'])
    await takeTurns(async () => {
      await watcher.checkNewEpisodes();
      const inbox = (await http.get('/system/notifications')).json() as {
        data: { notifications: { title: string }[] };
      };
      told.push([
        inbox.data.notifications.map(({ title }) => title).sort(),
        watchProgress.continueWatchingItems.map(({ title }) => title).sort(),
      ]);
    });
  const [ofMain, ofKid] = [
    ['Coast', 'Dark'],
    ['Coast', 'Harbour'],
  ];
  expect(told).toEqual([ofMain, ofKid, ofMain, ofKid].map((titles) => [titles, titles]));
});

/** A viewer of some series. `seasons` says how many episodes each has, and `reads` which were asked for. */
function openTurns(
  isOnDevice: boolean,
  { count = 20, tmdbId = null as number | null, date = null as string | null, searchMs = 0 } = {},
) {
  /** Resolves to the known number, like that of a portal which has not answered. */
  const presentId = vi.fn(async (id: number) => {
    await vi.advanceTimersByTimeAsync(searchMs);
    return id;
  });
  const seasons = new Map(Array.from({ length: count }, (_, index) => [index + 1, 1]));
  const reads: number[] = [];
  const list = { readAt: 1, isSilent: false };
  const client = {
    generation: 1,
    listReadAt: isOnDevice ? async () => list.readAt : undefined,
    async seriesDetail(seriesId: number) {
      reads.push(seriesId);
      if (list.isSilent) return null;
      const episodes = Array.from({ length: seasons.get(seriesId)! }, (_, index) => ({
        id: seriesId * 100 + index,
        episodeNum: index + 1,
      }));
      return seriesDetailFromJson({ episodes: { 1: episodes } });
    },
  };
  const activeProvider = { client, current: { playlistId: 'home' } };
  const episodeLists = new EpisodeLists({
    activeProvider: activeProvider as never,
    files: { read: async () => new Uint8Array(), write: async () => {}, delete: async () => {} },
    dateOf: () => date,
    keptNumber: () => null,
    moved: async () => new Map(),
    lastAnnounced: () => null,
    watchedIds: () => new Set(),
  });
  const stored = new Map<string, string>();
  /** What each profile watches. */
  const own = new Map<string | null, number[]>();
  const post = vi.fn(async (_path: string, _body: object) => ({ status: 200, text: '' }));
  const reported: [profileId: string, seriesId: number][] = [];
  const http = {
    post,
    currentProfileId: 'main',
    forProfile: (profileId: string) => ({
      async post(path: string, body: { items: { seriesId: number }[] }) {
        for (const { seriesId } of body.items) reported.push([profileId, seriesId]);
        return post(path, body);
      },
    }),
  };
  const watcher = new NewEpisodeWatcher({
    activeProvider,
    episodeLists,
    http,
    series: {
      isLoaded: true,
      canTellMissing: true,
      activePlaylistId: 'home',
      firstOfEach: (series: Iterable<object>) => [...series],
      moved: async () => new Map(),
      isPresent: () => searchMs === 0 || null,
      presentId,
      titlesIndexed: async () => {},
    },
    catalogueMatcher: {
      itemOf: (id: number) => ({ playlistId: 'home', id }),
      find: ({ item }: { item: { id: number } }) => ({
        status: 'listed',
        entry: { kind: 'series', id: item.id, name: `Series ${item.id}`, tmdbId, addedAt: date },
      }),
    },
    playlists: { activePlaylist: { id: 'home', hasFilmData: tmdbId !== null } },
    profiles: { profileList: [] },
    favourites: { favouriteSeries: [] },
    watchProgress: {
      get items() {
        const followed = own.get(http.currentProfileId) ?? [...seasons.keys()];
        return followed.map((seriesId) => ({ mediaType: 'episode', seriesId }));
      },
    },
    platform: {
      preferences: {
        getText: (key: string) => stored.get(key),
        set: async (key: string, text: string) => void stored.set(key, text),
      },
    },
  } as never);
  async function check(pauseMs = 6 * HOUR_MS) {
    reads.length = 0;
    const done = watcher.checkNewEpisodes();
    await vi.advanceTimersByTimeAsync(10_000);
    await done;
    const asked = [...reads];
    await vi.advanceTimersByTimeAsync(pauseMs);
    return asked;
  }
  return {
    seasons,
    list,
    http,
    own,
    post,
    episodeLists,
    check,
    presentId,
    reported,
    announced: () => post.mock.calls.map(([, body]) => body),
  };
}

it('does not wait where the episodes were forgotten, or where a list on the device has been read anew', async () => {
  vi.useFakeTimers();
  const account = openTurns(false, { count: 3, date: '1700000000' });
  expect([await account.check(), await account.check(0)]).toEqual([[1, 2, 3], []]);
  await account.episodeLists.forget();
  expect([await account.check(0), await account.check(0)]).toEqual([[1, 2, 3], []]);

  const own = openTurns(true, { count: 3 });
  await own.check(0);
  own.list.readAt++;
  own.seasons.set(2, 2);
  own.post.mockResolvedValueOnce({ status: 503, text: '' });
  expect([await own.check(0), await own.check(0), await own.check()]).toEqual([[1, 2, 3], [1, 2, 3], []]);
  expect(own.announced()).toMatchObject(Array(2).fill({ items: [{ seriesId: 2, episode: 2 }] }));
});

it('takes no episode for new because another season, which is listed as a series, has fewer', async () => {
  vi.useFakeTimers();
  const { seasons, check, announced } = openTurns(false, { count: 1, tmdbId: 70_523 });
  await check();
  seasons.clear();
  seasons.set(2, 8);
  expect([await check(), announced()]).toEqual([[2], []]);
});

it('ends a search after three series without an answer, and begins again after half an hour', async () => {
  vi.useFakeTimers();
  const { list, check } = openTurns(false, { count: 5 });
  list.isSilent = true;
  expect([await check(0), await check(0.4 * HOUR_MS)]).toEqual([[1, 2, 3], []]);
  list.isSilent = false;
  await check(0.1 * HOUR_MS);
  // Those that were not reached come first.
  expect([await check(0), await check(0)]).toEqual([[4, 5, 1, 2, 3], []]);
});

it.each([false, true])(
  'tells each profile of its own series when they take turns within six hours, with a list on the device: %s',
  async (isOnDevice) => {
    vi.useFakeTimers();
    const { seasons, list, http, own, check, reported } = openTurns(isOnDevice, { count: 3 });
    // They have the second one in common.
    own.set('main', [1, 2]).set('kid', [2, 3]);
    const takeTurns = async () => {
      for (const profileId of ['main', 'kid', 'main', 'kid']) {
        http.currentProfileId = profileId;
        await check(HOUR_MS);
      }
    };
    await takeTurns();
    await vi.advanceTimersByTimeAsync(6 * HOUR_MS);
    for (const id of [1, 2, 3]) seasons.set(id, 2);
    list.readAt++;
    await takeTurns();
    expect(reported).toEqual([
      ['main', 1],
      ['main', 2],
      // The second one was looked at a moment ago.
      ['kid', 3],
      ['kid', 2],
    ]);
  },
);

it('gives every series its turn, and has no limit where the list lies on the device', async () => {
  vi.useFakeTimers();
  const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => from + at);
  const { check } = openTurns(false);
  expect([await check(), await check()]).toEqual([range(1, 12), [...range(13, 20), ...range(1, 4)]]);
  expect(await openTurns(true).check()).toEqual(range(1, 20));
});

it('asks a portal that answers no search only once, and reads its series all the same', async () => {
  vi.useFakeTimers();
  const { check, presentId } = openTurns(false, { count: 3, searchMs: 8000 });
  expect(await check()).toEqual([1, 2, 3]);
  expect(presentId).toHaveBeenCalledOnce();
});

it('announces what has arrived since a page read the series, also at the first check', async () => {
  vi.useFakeTimers();
  const { seasons, episodeLists, check, announced } = openTurns(true);
  await episodeLists.read(3);
  seasons.set(3, 2).set(4, 2);
  await check();
  expect(announced()).toEqual([{ items: [{ seriesId: 3, title: 'Series 3', season: 1, episode: 2 }] }]);
});

it('reads a series of a portal under the number that it has by now', async () => {
  const account = await openDemoAccount({
    demo: { type: 'MAC_PORTAL' },
    embedded: { provider: { entries: 3000 } },
  });
  const { services } = await renderSignedIn(null, { account });
  const { series, watchProgress, episodeLists, portal } = services;
  await series.loadItems({ force: true });
  const refreshed = series.items.length;
  for (const { id } of series.categories.slice(6, 12)) await series.loadCategoryPage(id);
  // The next refresh does not bring it.
  const { id, name, rawName } = series.items[refreshed]!;
  await watchProgress.saveProgress(
    {
      ...{ item: { playlistId: series.activePlaylistId!, id: '1' }, mediaType: 'episode', title: name },
      ...{ seriesId: id, tmdbId: 5, positionMs: HOUR_MS / 2, durationMs: HOUR_MS },
    },
    watchProgress.viewer,
  );
  account.embedded.provider.catalogue.renumber('exchange');
  await series.loadItems({ force: true });
  const read = vi.spyOn(episodeLists, 'read');
  await new NewEpisodeWatcher(services).checkNewEpisodes();
  const [present] = (await portal.findPortalTitles('series', rawName!))!;
  expect(present!.id).not.toBe(id);
  expect(read.mock.calls).toEqual([[present!.id]]);
});
