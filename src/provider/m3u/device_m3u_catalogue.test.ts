/*
 * Drives DeviceM3uCatalogue from outside: a local provider serves playlists over HTTP, the
 * catalogue imports them into the cache, and the tests ask for lists, details and stream
 * addresses. Provider, platform and catalogue are made anew for each test. Time is the variable
 * `now`, which stands still until a test moves it past a limit such as the age at which a list is
 * read again. Trouble is staged through `provider.weather`, and a restart by creating another
 * catalogue on the same platform, which then has to manage with the files on the disk.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DAY_MS, MINUTE_MS } from '#core/days.ts';
import { setLogSink } from '#core/log.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startRawServer } from '#host/testing/raw_server.ts';
import { type Provider, startProvider } from '#local-services/provider/index.ts';
import { idOfCategory } from '#text/m3u/entry_ids.ts';
import { providerUserAgents } from '#text/provider_agents.ts';
import { categoryIdsOf } from '../catalogue/item_categories.ts';
import { ProviderHealth } from '../provider_health.ts';
import { createProviderWork } from '../provider_work.ts';
import { StreamHeaders } from '../streams/stream_headers.ts';
import { XtreamClient } from '../xtream/xtream_client.ts';
import { xtreamCredentials } from '../xtream/xtream_credentials.ts';
import { DeviceM3uCatalogue } from './device_m3u_catalogue.ts';

const KINDS = ['movie', 'series', 'channel'] as const;

let provider: Provider;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let catalogue: DeviceM3uCatalogue;
const streamHeaders = new StreamHeaders();
let now: number;
let lines: string[];

beforeEach(async () => {
  now = 1_800_000_000_000;
  lines = [];
  setLogSink((line) => lines.push(line));
  // The mock reads `now` at each call, so moving the variable also moves the time for code that is
  // not given a clock.
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  const lists = new SharedLists({ minuteMs: 300 });
  [provider, platform] = await Promise.all([startProvider({ entries: 600 }), createTestPlatform({ lists })]);
  catalogue = createCatalogue();
  catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
});
afterEach(async () => {
  setLogSink(null);
  // The catalogue goes first, because it still uses the provider and the platform that are closed
  // next.
  catalogue.dispose();
  await Promise.all([provider.close(), platform.dispose()]);
});

const createCatalogue = (health?: ProviderHealth) =>
  new DeviceM3uCatalogue({
    platform,
    work: createProviderWork(platform),
    ...(health && { health }),
    streamHeaders,
    performanceTier: 'low',
    now: () => now,
  });
/**
 * The address starts with a space and has no scheme, as people may type it, so every import also
 * tests that it is completed. Tests that fetch the list themselves trim it and add the scheme.
 */
const addressOf = (name: string) =>
  `${provider.address.replace('http://', ' ')}/get.php?username=${name}&password=${name}&type=m3u_plus`;
const stored = async () =>
  (await platform.files.list('cache/m3u_catalogs', { deep: true })).filter(({ isFolder }) => !isFolder);
/**
 * The metadata file is written last, so this counts finished catalogues and leaves out imports
 * that are still running.
 */
const catalogues = async () => (await stored()).filter(({ path }) => path.endsWith('/meta.json')).length;

it('opens a stream as the player that its list names', async () => {
  const [address, userAgent] = ['http://tv.example/u/p/5.ts', 'Box/1.0'];
  // What follows the bar is an instruction for the player. It has to be cut from the address and
  // kept as a header for it.
  provider.weather.on('get.php', { body: `#EXTM3U\n#EXTINF:-1,One\n${address}|User-Agent=${userAgent}\n` });
  const [channel] = (await catalogue.fetchList('channel'))!.items;
  expect(await catalogue.liveStreamUrl(channel!.streamId)).toBe(address);
  expect(streamHeaders.streamHeadersFor(address)).toEqual({ 'User-Agent': userAgent });
});

it('reads a packed list in the encoding that its server names', async () => {
  // In windows-1251 the three bytes of the name read "Пер". The id of the category is expected to
  // be that of "À", which is the byte 0xC0 read as Latin-1, so it does not depend on the encoding
  // that the server names.
  const list = Buffer.from('#EXTM3U\n#EXTINF:-1 group-title="\xc0",\xcf\xe5\xf0\nhttp://h/1.ts\n', 'latin1');
  const head = 'HTTP/1.1 200 OK\r\nContent-Type: audio/mpegurl; charset=windows-1251\r\n\r\n';
  // The head says nothing of compression, so the gzip data has to be recognised by its content.
  await using server = await startRawServer((socket) =>
    socket.once('data', () => socket.end(Buffer.concat([Buffer.from(head), gzipSync(list)]))),
  );
  catalogue.setDeviceM3uAddress(server.address, 'mine');
  expect((await catalogue.fetchList('channel'))?.items).toMatchObject([
    { name: 'Пер', categoryId: idOfCategory('À') },
  ]);
});

// A provider can turn a player away with a friendly page and status 200, or by closing the
// connection without a word. Both must lead to a try with the next name.
it.each(['HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n<html>Welcome', ''])(
  'downloads the list as the one player that the provider lets in, where others get "%s"',
  async (refusal) => {
    const list = 'HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n#EXTM3U\n#EXTINF:-1,One\nhttp://h/1.ts\n';
    const agents: string[] = [];
    await using server = await startRawServer((socket) =>
      socket.once('data', (question) => {
        // Keeps the first word of the user agent, without its version, and notes the order in
        // which the names were tried.
        agents.push(/user-agent: (\w+)/i.exec(String(question))![1]!);
        socket.end(agents.at(-1) === 'VLC' ? list : refusal);
      }),
    );
    catalogue.setDeviceM3uAddress(server.address, 'mine');
    expect((await catalogue.fetchList('channel'))?.items).toHaveLength(1);
    // A set, because a name may be used for more than one request.
    expect(new Set(agents).size).toBe(4);
    agents.length = 0;
    now += DAY_MS;
    expect((await catalogue.fetchList('channel'))?.items).toHaveLength(1);
    // A day later the list is read again, and the first request already bears the name that
    // worked, so the provider sees no further attempts.
    expect(agents).toEqual(['VLC']);
  },
);

it('finds the series of an episode', async () => {
  const series = (await catalogue.fetchList('series'))!.items.at(-1)!;
  const { episodesBySeason } = (await catalogue.seriesDetail(series.id))!;
  const episode = [...episodesBySeason.values()].at(-1)!.at(-1)!;
  expect(await catalogue.seriesOfEpisode(Number(episode.id))).toBe(series.id);
  // No episode has the number 1, and the answer must be null and not some nearby series.
  expect(await catalogue.seriesOfEpisode(1)).toBeNull();
});

it('says that the provider refuses the account, or cannot be reached', async () => {
  const health = new ProviderHealth();
  catalogue = createCatalogue(health);
  catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
  expect(await catalogue.fetchList('movie')).not.toBeNull();
  expect(health.lastSuccessAt).not.toBeNull();
  // The first account worked, so what health reports next has to come from the change of address.
  catalogue.setDeviceM3uAddress(addressOf('expired'), 'mine');
  expect(await catalogue.fetchList('movie')).toBeNull();
  expect(health).toMatchObject({ blocked: true, providerUnreachable: false });
  // Nothing is expected to listen on this port, so the connection itself fails. That has to lift
  // the mark of a refused account, since a provider that cannot be reached has refused nobody.
  catalogue.setDeviceM3uAddress('http://127.0.0.1:1/list.m3u', 'mine');
  expect(await catalogue.fetchList('movie')).toBeNull();
  expect(health).toMatchObject({ blocked: false, paused: true, providerUnreachable: true });
});

it('finds what the provider offers by its own interface', async () => {
  // Refusing the first two names makes both clients find one that is let in before they can be
  // compared.
  provider.troubles.refusedAgents = providerUserAgents.slice(0, 2);
  const xtream = new XtreamClient({ platform, work: createProviderWork(platform) });
  xtream.setCredentials(xtreamCredentials(provider.address, 'demo', 'demo'));
  const actions = { movie: 'get_vod', series: 'get_series', channel: 'get_live' };
  /** Left out: category and series ids, which differ, archives and guides, of which playlists say less. */
  const shown = async (kind: CatalogueKind, client: XtreamClient | DeviceM3uCatalogue) => {
    // The two clients offer their categories in different ways but with the same fields, so the
    // rest of the comparison can treat them alike.
    const categories = (await (client === catalogue
      ? catalogue.fetchCategories(kind)
      : xtream.playerApi(`${actions[kind]}_categories`))) as { category_id: string; category_name: string }[];
    const names = new Map(categories.map((category) => [category.category_id, category.category_name]));
    const { items } = (await client.fetchList(kind))!;
    // Ids are replaced by names, because a playlist has no category ids and the device makes its
    // own.
    const namesOf = (ids: readonly string[] = []) => ids.map((id) => names.get(id));
    // Fields set to undefined count as missing in toEqual, so archives and guides drop out of the
    // comparison on both sides.
    return items.map((item) => ({
      name: item.name,
      categories: namesOf(categoryIdsOf(item)),
      versions: item.versions.map((version) => ({
        ...version,
        categoryIds: 'categoryIds' in version ? namesOf(version.categoryIds) : null,
        ...(kind === 'series' && { id: null }),
        hasArchive: undefined,
        lacksGuide: undefined,
      })),
    }));
  };
  for (const kind of KINDS) {
    const [ours, theirs] = [await shown(kind, catalogue), await shown(kind, xtream)];
    // Two empty lists would be equal as well, so a minimum is asked for first.
    expect(ours.length).toBeGreaterThan(5);
    expect(ours).toEqual(theirs);
  }
  xtream.dispose();
});

it('knows the address of every stream', async () => {
  const { port } = provider;
  const [films, series, channels] = await Promise.all(KINDS.map((kind) => catalogue.fetchList(kind)));
  const film = films!.items[5] as { id: number };
  expect(await catalogue.filmStreamUrl(film.id)).toMatch(
    new RegExp(`:${port}/movie/demo/demo/${film.id}\\.\\w+$`),
  );
  const detail = await catalogue.seriesDetail((series!.items[0] as { id: number }).id);
  const [episode] = [...detail!.episodesBySeason.values()][0]!;
  const episodeId = Number(episode!.id);
  expect(await catalogue.episodeStreamUrl(episodeId)).toMatch(`/series/demo/demo/${episodeId}.mkv`);
  const { streamId } = channels!.items[0] as { streamId: number };
  expect(await catalogue.liveStreamUrl(streamId)).toMatch(`:${port}/demo/demo/${streamId}`);
  // Neither answer may be guessed: 3 is not the number of a film, and the number of a film is not
  // one of a channel.
  expect([await catalogue.filmStreamUrl(3), await catalogue.liveStreamUrl(film.id)]).toEqual([null, null]);
});

it('lists films as a second pass over the playlist finds them', async () => {
  // Both files are called 7.mkv, so the number 7 means two films. This shows only at the end of
  // the first pass, and the second one gives them different numbers in a folder whose name ends in
  // "-2".
  const films = ['one', 'two'].map((server) => `http://${server}/movie/u/p/7.mkv`);
  const body = `#EXTM3U\n${films.map((film, at) => `#EXTINF:-1,Film ${at}\n${film}\n`).join('')}`;
  provider.weather.on('get.php', { body });
  const { items } = (await catalogue.fetchList('movie'))!;
  expect(await Promise.all(items.map(({ id }) => catalogue.filmStreamUrl(id)))).toEqual(films);
});

it('reads a playlist once for all who ask, and anew when it may have changed', async () => {
  const filmOf = async (one: DeviceM3uCatalogue, need?: 'refresh' | 'use' | 'at-hand') =>
    (await one.fetchList('movie', { need }))?.items[0]?.id ?? null;
  // Nothing is stored yet, and "at-hand" must answer with what there is instead of starting a
  // download.
  expect(await filmOf(catalogue, 'at-hand')).toBeNull();
  // Four questions at the same moment have to share one import, which the single catalogue below
  // confirms.
  const [first] = await Promise.all([
    filmOf(catalogue),
    ...KINDS.map((kind) => catalogue.fetchCategories(kind)),
  ]);
  expect(await filmOf(catalogue, 'at-hand')).toBe(first);
  expect(await catalogues()).toBe(1);

  // The provider gives its films higher numbers from now on, so a greater id proves that the list
  // was read anew.
  provider.catalogue.renumber();
  // After nine minutes the stored list still serves. Two more make it eleven, and then a plain
  // request reads the playlist again, while "use" is content with the old one.
  now += 9 * MINUTE_MS;
  expect(await filmOf(catalogue)).toBe(first);
  now += 2 * MINUTE_MS;
  const restarted = createCatalogue();
  restarted.setDeviceM3uAddress(addressOf('demo'), 'mine');
  expect(await filmOf(restarted, 'use')).toBe(first);
  expect(await filmOf(restarted)).toBeGreaterThan(first!);
  // Another page still reads the one before.
  expect(await filmOf(catalogue, 'use')).toBe(first);
  // What has just come for somebody else does for a refresh of its own.
  provider.weather.on('get.php', { status: 404 });
  // The provider answers 404 now, so the new number can only come from the import that the other
  // catalogue made.
  expect(await filmOf(catalogue)).toBeGreaterThan(first!);
  provider.weather.clear();

  // Eight days is more than the seven for which an unused playlist is kept, but the active one has
  // to stay however old it is.
  now += 8 * DAY_MS;
  const latest = await filmOf(restarted, 'use');
  provider.weather.on('get.php', { cutAfterBytes: 50_000 });
  // A refresh that fails gives null, so the caller learns of it. The stored catalogue is still
  // there for those who ask with "use" or "at-hand".
  expect(await filmOf(restarted)).toBeNull();
  expect([await filmOf(restarted, 'use'), await filmOf(restarted, 'at-hand')]).toEqual([latest, latest]);
  expect(await catalogues()).toBe(1);

  now += 8 * DAY_MS;
  // Without an address no playlist is active, so the age limit now applies to this one as well.
  restarted.setDeviceM3uAddress();
  // Tidying goes on in the background, hence the polling.
  await expect.poll(catalogues).toBe(0);
  restarted.dispose();
});

// The last list is 8 × 2,700,000 = 21.6 million bytes of header lines, which has to be given up
// for its length.
it.each([
  ['breaks off', { cutAfterBytes: 50_000 }],
  ['is a page for people', { body: '<!doctype html><html>Welcome</html>' }],
  ['is refused', { status: 404 }],
  ['is too long', { body: '#EXTM3U\n'.repeat(2_700_000) }],
])('keeps the old catalogue when the playlist %s', async (_, storm) => {
  const { items } = (await catalogue.fetchList('channel'))!;
  // Compared again after the failure, to show that the old files are untouched and nothing of the
  // new import is left.
  const before = await stored();
  now += 11 * MINUTE_MS;
  provider.weather.on('get.php', storm);
  expect(await catalogue.fetchList('channel')).toBeNull();
  expect(await stored()).toEqual(before);
  expect(await catalogue.hasCatalogue()).toBe(true);
  expect(await catalogue.fetchCategories('channel')).not.toEqual([]);
  expect((await catalogue.fetchList('channel', { need: 'use' }))?.items).toEqual(items);

  // A provider in trouble is left alone for a while.
  provider.weather.clear();
  // The provider is well again, but null is still right, because the pause after a failure has not
  // passed. Eleven minutes later the list is read.
  expect(await catalogue.fetchList('channel')).toBeNull();
  now += 11 * MINUTE_MS;
  expect((await catalogue.fetchList('channel'))?.items).toEqual(items);
});

// A refused list alone suggests a refused account. If a stream has just played, the account
// evidently works, and the list is merely unavailable.
it.each<[string, (health: ProviderHealth) => void, boolean]>([
  ['nothing', () => {}, true],
  ['a stream', (health) => health.streamPlays(), false],
])(
  'takes a refused list for a refused account when the provider has just served %s',
  async (_, serve, isRefused) => {
    now = Date.now();
    const health = new ProviderHealth(() => now);
    catalogue = createCatalogue(health);
    catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
    serve(health);
    provider.weather.on('get.php', { status: 403 });
    expect(await catalogue.fetchList('series')).toBeNull();
    expect([health.blocked, catalogue.failure?.code]).toEqual([
      isRefused,
      isRefused ? 'denied' : 'unavailable',
    ]);
    // Two minutes later the stream is too long ago to speak for the account, so a further refusal
    // counts in both cases.
    now += 2 * MINUTE_MS;
    expect(await catalogue.fetchList('series')).toBeNull();
    expect(health.blocked).toBe(true);
  },
);

it('keeps the old catalogue when only half a list comes, and takes one that has shrunk', async () => {
  const { items } = (await catalogue.fetchList('series'))!;
  const request = vi.spyOn(platform.http, 'request');
  // Empties the record of calls while counting it, so each use gives the downloads since the one
  // before.
  const downloads = () => request.mock.calls.splice(0).length;
  // This goes past the platform's own HTTP, so it does not add to the count.
  const text = await (await fetch(`http://${addressOf('demo').trim()}`)).text();
  const half = text.slice(0, text.length * 0.4);
  // Without an announced length, a list that was cut looks like one that simply ended.
  provider.weather.on('get.php', { body: half, hidesLength: true });
  now += 11 * MINUTE_MS;
  expect(await catalogue.fetchList('series')).toBeNull();
  expect((await catalogue.fetchList('series', { need: 'use' }))?.items).toEqual(items);
  // The much shorter answer was asked for a second time before it was turned down.
  expect(downloads()).toBe(2);

  now += 11 * MINUTE_MS;
  // This text stops before an entry begins, and its length is announced, so it is complete. It
  // replaces the longer list at once, with a single download.
  provider.weather.on('get.php', { body: half.slice(0, half.lastIndexOf('#EXTINF')) });
  // The series stand in the later part of the playlist, so the accepted one has none. An empty
  // list is a result here, while null would mean a failure.
  expect((await catalogue.fetchList('series'))?.items).toEqual([]);
  expect(downloads()).toBe(1);
});

it.each([
  ['at once when all announced bytes have come', {}, 0],
  ['ten minutes later when nothing was announced', { hidesLength: true }, 1],
])('takes an own list with a channel less and no last line break, %s', async (_, storm, refusals) => {
  // There is no line break at the end, so that the shorter list below can stop right after its
  // last address, as a list that was cut might.
  const line = (id: number) => `#EXTINF:-1,No ${id}\nhttp://h/${id}.ts`;
  const lines = Array.from({ length: 30 }, (_, at) => line(at + 1));
  provider.weather.on('get.php', { body: `#EXTM3U\n${lines.join('\n')}\n` });
  const count = async () => {
    // Each call moves on by more than ten minutes, so each one reads the playlist again.
    now += 11 * MINUTE_MS;
    return (await catalogue.fetchList('channel'))?.items.length;
  };
  expect(await count()).toBe(30);
  provider.weather.on('get.php', { body: `#EXTM3U\n${lines.slice(1).join('\n')}`, ...storm });
  const counts = [await count(), await count(), await count()];
  // The list starts with one undefined per expected refusal and is cut to three: with one refusal
  // it is undefined, 29, 29, and with none 29, 29, 29.
  expect(counts).toEqual([...Array(refusals).fill(undefined), 29, 29, 29].slice(0, 3));
});

it.each([403, 429])(
  'takes a shorter list at the next refresh when the provider answers %i to the second download',
  async (status) => {
    const health = new ProviderHealth(() => now);
    catalogue = createCatalogue(health);
    catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
    const { items } = (await catalogue.fetchList('series'))!;
    const text = await (await fetch(`http://${addressOf('demo').trim()}`)).text();
    // Cuts before the last entry that begins within the first 40%, so the text holds whole entries
    // only.
    const body = text.slice(0, text.lastIndexOf('#EXTINF', text.length * 0.4));
    const request = vi.spyOn(platform.http, 'request');
    const refresh = async () => {
      provider.weather.on('get.php', { status });
      // Set after the lasting refusal, this answer is given once and first. The first download
      // brings the shorter list, and the second, meant to confirm it, is refused.
      provider.weather.on('get.php', { body, times: 1 });
      now += 11 * MINUTE_MS;
      return (await catalogue.fetchList('series'))?.items;
    };
    // The old list comes back instead of null, and the checks below see neither a failure nor a
    // refused account, since the first download did work.
    expect(await refresh()).toEqual(items);
    expect([catalogue.failure, health.blocked]).toEqual([null, false]);
    request.mockClear();
    // Nine minutes are too few for another attempt, so the unconfirmed answer must not lead to a
    // download with each question.
    now += 9 * MINUTE_MS;
    expect((await catalogue.fetchList('series'))?.items).toEqual(items);
    expect(request).not.toHaveBeenCalled();
    // Also after a restart.
    catalogue.dispose();
    catalogue = createCatalogue();
    catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
    // The same shorter size comes a second time, and that is enough to accept it. The earlier one
    // must have been read from the disk, as this catalogue is new.
    expect(await refresh()).toEqual([]);
  },
);

it('downloads a list once for each time that the viewer asks, whatever it brings', async () => {
  const health = new ProviderHealth(() => now);
  catalogue = createCatalogue(health);
  catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
  const request = vi.spyOn(platform.http, 'request');
  /** As a television does it: one list after another. */
  const loadAll = async () => {
    request.mockClear();
    now += 1000;
    const found: boolean[] = [];
    for (const kind of KINDS) {
      await catalogue.fetchCategories(kind);
      found.push((await catalogue.fetchList(kind)) !== null);
      // With six seconds for each of three kinds and one before them, a round takes 19 seconds.
      // One request of the viewer has to cover all of it.
      now += 6000;
    }
    // The set shrinks to one value when all three kinds agree. If one list came and another did
    // not, the array would have three parts and match none of the expectations.
    return [request.mock.calls.length, ...new Set(found)];
  };
  provider.weather.on('get.php', { body: '<html>Welcome</html>' });
  await loadAll();
  // The first round has already failed, so this one must not trouble the provider again until the
  // viewer asks.
  expect(await loadAll()).toEqual([0, false]);
  health.viewerAsks();
  expect(await loadAll()).toEqual([1, false]);
  provider.weather.clear();
  // That the provider has recovered changes nothing by itself, since nobody has asked it.
  expect(await loadAll()).toEqual([0, false]);
  // Each tap has to cause a download, even though the list from the tap before is only seconds
  // old.
  for (let tap = 0; tap < 2; tap++) {
    health.viewerAsks();
    expect(await loadAll()).toEqual([1, true]);
  }
  expect(await loadAll()).toEqual([0, true]);

  // A refusal costs a minute, not the list.
  provider.weather.on('get.php', { status: 429, times: 1 });
  health.viewerAsks();
  // The one request is the refused one. It is not repeated within the round, and the stored lists
  // are still given out.
  expect(await loadAll()).toEqual([1, true]);
});

it.each(['live_urls.json', 'live.json'])('imports the playlist again when %s is damaged', async (name) => {
  const { items } = (await catalogue.fetchList('channel'))!;
  const { path } = (await stored()).find((file) => file.path.endsWith(`/${name}`))!;
  // The first hundred bytes are not complete JSON, as when a write was interrupted. The metadata
  // file is untouched, so the folder still passes for a finished catalogue.
  await platform.files.write(path, (await platform.files.read(path)).subarray(0, 100));
  // A new catalogue has to read the damaged file, as it holds no copy in memory.
  catalogue.dispose();
  catalogue = createCatalogue();
  catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
  expect(await catalogue.liveStreamUrl(items[0]!.streamId)).toContain('/demo/demo/');
  expect((await catalogue.fetchList('channel'))?.items).toEqual(items);
  expect(await catalogues()).toBe(1);
});

it('does not let a viewer wait for a playlist that does not come', async () => {
  // setImmediate stays real, because the loop below needs it to let actual file work proceed
  // between the steps of the false clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The import neither succeeds nor fails, so an answer can come only from a time limit in the
  // catalogue.
  const work = { ...createProviderWork(platform), run: () => new Promise<never>(() => {}) };
  const waiting = new DeviceM3uCatalogue({ platform, work, performanceTier: 'low' });
  waiting.setDeviceM3uAddress(addressOf('demo'), 'mine');
  let address: string | null | undefined;
  void waiting.filmStreamUrl(3).then((found) => {
    address = found;
  });
  // Moves on by one second at a time until there is an answer. Without a limit the loop would go
  // on until the test runner gives up.
  while (address === undefined) {
    await new Promise(setImmediate);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(address).toBeNull();
});

it('refuses a playlist that never ends', async () => {
  const work = createProviderWork(platform);
  const question = {
    address: addressOf('demo'),
    directory: 'cache/lists/a',
    savedAt: now,
    key: 'k',
  } as const;
  // Runs the job directly, since the limit on bytes is part of its question.
  const build = (mostBytes: number) => work.run('m3uCatalogueJob', { ...question, mostBytes });
  await expect(build(50_000)).rejects.toMatchObject({ message: 'too_large' });
  // After a failure the job has to remove its folder, because the build leaves behind what it had
  // written.
  expect(await platform.files.list('cache/lists')).toEqual([]);
  expect((await build(5_000_000))!.counts.vod).toBeGreaterThan(100);
});

it('plays by the newest list after a restart, also when the clock was set back', async () => {
  // All hosts offer a stream with the number 5, so the id stays the same and the host in the
  // address tells which list is in use.
  const read = async (host: string) => {
    provider.weather.clear();
    provider.weather.on('get.php', { body: `#EXTM3U\n#EXTINF:-1,One\nhttp://${host}/u/p/5.ts\n` });
    return (await catalogue.fetchList('channel'))!.items[0]!.streamId;
  };
  const addressAfterRestart = (id: number) => {
    catalogue.dispose();
    catalogue = createCatalogue();
    catalogue.setDeviceM3uAddress(addressOf('demo'), 'mine');
    return catalogue.liveStreamUrl(id);
  };
  await read('one.example');
  now += 11 * MINUTE_MS;
  const id = await read('two.example');
  // The clock now shows a time before the second list was saved. The newest is chosen by comparing
  // the saved times with each other, so that list still wins.
  now -= MINUTE_MS;
  expect(await addressAfterRestart(id)).toMatch('two.example');
  now -= DAY_MS;
  // For the host, whose copy of the list would still be good otherwise.
  vi.mocked(Date.now).mockImplementation(() => now + 2 * DAY_MS);
  // The clock is a day behind the second list, so the third is saved at the second one's time plus
  // one millisecond. By the clock alone it would sort behind the second and be lost at the
  // restart.
  expect(await read('three.example')).toBe(id);
  expect(await addressAfterRestart(id)).toMatch('three.example');
});

it('goes on after a process that ended while it read a playlist', async () => {
  await catalogue.fetchList('channel');
  const [folder] = await platform.files.list('cache/m3u_catalogs');
  // Stands for a download that was interrupted. Its name begins with a time, from which its age is
  // worked out, and it is a file and not a folder, so it cannot count as a catalogue.
  const left = `${folder!.path}/${now}-0.m3u` as const;
  await platform.files.write(left, new Uint8Array(1));
  // A day is more than the six hours after which unfinished things are cleared away.
  now += DAY_MS;
  expect(await catalogue.fetchList('channel')).not.toBeNull();
  expect(await platform.files.facts(left)).toBeNull();
});

it('drops what was read for a playlist that was replaced meanwhile', async () => {
  const list = provider.weather.hold('username=demo');
  const late = catalogue.fetchList('movie');
  const info = catalogue.seriesDetail(1);
  // The address changes only once the first request has reached the provider. Before that, there
  // would be no answer under way to arrive late.
  await list.arrived;
  catalogue.setDeviceM3uAddress(addressOf('single'), 'other');
  list.release();
  const films = await catalogue.fetchList('movie');
  // Both questions were asked for the first playlist. Null is right for them, as its numbers could
  // mean other streams in the second.
  expect([await late, await info]).toEqual([null, null]);
  expect(await catalogue.filmStreamUrl(films!.items[0]!.id)).toMatch('/single/single/');
  await expect.poll(catalogues).toBe(1);
});

it('keeps logins to itself, and forgets them', async () => {
  await catalogue.fetchList('channel');
  // A broken connection makes the catalogue log a failure, where an address with its login could
  // slip in. More than one line must have been logged, or the search below would prove nothing.
  provider.weather.on('get.php', { reset: true });
  now += 11 * MINUTE_MS;
  await catalogue.fetchList('channel');
  expect(lines.length).toBeGreaterThan(1);
  expect(lines.filter((line) => line.includes('password=demo') || line.includes('demo/demo'))).toEqual([]);
  const files = await stored();
  // Addresses and series details take 64 files each, which makes 128, and the lists and the
  // metadata come on top.
  expect(files.length).toBeGreaterThan(128);
  for (const { path } of files) {
    const { mode } = statSync(join(platform.folders.cache, path.slice('cache/'.length)));
    // The mask covers the rights of the group and of others. A mode of 0o600 leaves 0, while 0o644
    // would leave 0o044 and fail.
    expect(mode & 0o077).toBe(0);
  }
  await catalogue.forget();
  expect(await stored()).toEqual([]);
  // The address has to be forgotten along with the files, otherwise this question would download
  // the list again.
  expect(await catalogue.fetchList('channel')).toBeNull();
});
