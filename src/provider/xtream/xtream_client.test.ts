/*
 * Runs the Xtream client against a provider and a platform that are started anew for each test.
 * The tests make the provider misbehave through `weather`, `viewers` and `troubles`, or replace
 * single calls of `platform.http`, and then compare two things: what the client returns, and what
 * `health` has concluded from it. Time is simulated: `health` reads the variable `now`, which
 * moves only through `minutes`, and the pauses before a repeated list are recorded in place of
 * being waited for.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endList } from '#core/storage/list_file.ts';
import { readListHere } from '#core/storage/stored_items.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Provider, startProvider } from '#local-services/provider/index.ts';
import { Failure } from '#platform/contract.ts';
import { providerUserAgents } from '#text/provider_agents.ts';
import { storedForms } from '../catalogue/stored_forms.ts';
import { ProviderHealth } from '../provider_health.ts';
import { createProviderWork } from '../provider_work.ts';
import { XtreamClient } from './xtream_client.ts';
import { xtreamCredentials } from './xtream_credentials.ts';

let provider: Provider;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let client: XtreamClient;
let health: ProviderHealth;
/** The pauses before a list was asked for again. */
let pauses: number[];
/**
 * It is not set back between tests, so a test may rely on differences only, not on this first
 * value. The client's own rest after a status 429 uses the real clock instead.
 */
let now = 1_800_000_000_000;

beforeEach(async () => {
  [provider, platform] = await Promise.all([startProvider({ entries: 600 }), createTestPlatform()]);
  health = new ProviderHealth(() => now);
  pauses = [];
  // Returns at once, so the retries of a list follow each other without delay, and a test can
  // compare the lengths in `pauses`.
  const wait = async (ms: number) => void pauses.push(ms);
  client = new XtreamClient({ platform, work: createProviderWork(platform), health, wait });
  client.setCredentials(accountOf('demo'));
});
afterEach(async () => {
  // The client goes first, so that its login is cancelled before the provider it asks is gone.
  client.dispose();
  await Promise.all([provider.close(), platform.dispose()]);
});

/**
 * The slash and the space after the host make each test start from an untidy address. The default
 * for `host` is evaluated at each call, when `beforeEach` has already set `provider`. Name and
 * password are the same.
 */
const accountOf = (name: string, host = provider.address) => xtreamCredentials(`${host}/ `, name, name);
/**
 * Takes fractions, and negative counts to set the clock back.
 */
const minutes = (count: number) => {
  now += count * 60_000;
};

// `players.ask` tries other user agents within one request, and `health` hears only of the reply
// that is left at the end. So the refusals of the first two agents do not count against the
// account.
it('reads the lists of a provider that welcomes few players, and stores them', async () => {
  provider.troubles.refusedAgents = providerUserAgents.slice(0, 2);
  const path = 'cache/films.json';
  const films = await client.fetchList('movie', { path });
  expect(films?.items.length).toBeGreaterThan(50);
  expect(films?.storedAt).toBe(path);
  await endList(platform.files, path, {});
  const stored = await readListHere(platform.files, path, storedForms.movie);
  expect(stored?.items).toEqual(films?.items);
  expect(client.bytesByAction.get('get_vod_streams')).toBeGreaterThan(10_000);
  expect(health.blocked).toBe(false);
  expect(health.lastSuccessAt).toBe(now);
});

// The limit of 20,000 bytes applies to every request of this client, but the categories fit. A
// list that is too large is a reply and no broken connection, so it leaves `health`, which both
// clients share, as it was.
it('refuses a list without an end, and asks the provider for others', async () => {
  const small = new XtreamClient({ platform, work: createProviderWork(platform), health, mostBytes: 20_000 });
  small.setCredentials(accountOf('demo'));
  await expect(small.fetchList('channel')).rejects.toMatchObject({ code: 'too-large' });
  expect(health).toMatchObject({ blocked: false, paused: false, providerUnreachable: false });
  expect(await small.playerApi('get_live_categories')).not.toBeNull();
  small.dispose();
});

// The number is how many requests it takes until the account is blocked. An ended account is a
// clear reason, so one is enough. Busy servers may wrongly call a login false, so that has to
// happen three times.
it.each([
  ['that has ended for blocked at once', { status: 'Expired' }, 1],
  ['whose login is refused for blocked after three times', { password: 'new' }, 3],
] as const)('takes an account %s, until it is welcome again', async (_, change, times) => {
  const told = vi.fn();
  health.subscribe(told);
  provider.viewers.change('demo', change);
  for (let time = 0; time < times; time++) {
    // Checked before each request, so that the block must come with the last one and not earlier.
    expect(health.blocked).toBe(false);
    expect(await client.playerApi('get_live_categories')).toBeNull();
  }
  expect(health).toMatchObject({ blocked: true, paused: false, providerUnreachable: false });
  expect(told).toHaveBeenCalledTimes(1);

  provider.viewers.change('demo', { status: 'Active', password: 'demo' });
  // The account is valid again, but the clock has not moved since the block, so the request is not
  // even sent.
  expect(await client.playerApi('get_live_categories')).toBeNull();
  minutes(1);
  expect(await client.playerApi('get_live_categories')).not.toBeNull();
  expect(health.blocked).toBe(false);
  expect(told).toHaveBeenCalledTimes(2);
});

it('asks a provider that has refused the account at once when the viewer waits for it', async () => {
  provider.viewers.change('demo', { status: 'Expired' });
  // The first answer already blocks the account; the other two calls are held back and return
  // null.
  for (let time = 0; time < 3; time++) await client.rowsOf('get_live_categories');
  provider.viewers.change('demo', { status: 'Active' });
  expect(await client.fetchList('channel')).toBeNull();
  // Lets the next request through without any time passing, in contrast to the tests that call
  // `minutes`.
  health.viewerAsks();
  expect(await client.fetchList('channel')).not.toBeNull();
  expect(health.blocked).toBe(false);
});

it('tells a provider that refuses its guide from one that refuses the account', async () => {
  const ask = (...actions: string[]) => Promise.all(actions.map((action) => client.playerApi(action)));
  // This matches both guide actions and `get_series`, but not the request for the account, whose
  // action is empty. So the account can still be confirmed while all of these are refused.
  provider.weather.on('action=get_s', { status: 403 });
  for (let time = 0; time < 3; time++) await ask('get_short_epg', 'get_simple_data_table');
  expect(health.blocked).toBe(false);
  const request = vi.spyOn(platform.http, 'request');
  for (let time = 0; time < 3; time++) await ask('get_series');
  // The account's own answer counts, and is asked for once.
  await vi.waitFor(() => expect(health.lastSuccessAt).not.toBeNull());
  await ask('get_series', 'get_short_epg');
  // An empty action is followed by "&" or by the end of the address, which is how the request for
  // the account is recognised.
  expect(request.mock.calls.filter(([{ address }]) => /action=(?:&|$)/.test(address))).toHaveLength(1);
  expect(health.blocked).toBe(false);
  provider.weather.on('player_api', { status: 403 });
  for (let time = 0; time < 3; time++) await ask('get_series', 'get_vod_streams');
  // The client asks for the account without awaiting it, so the block may come after `ask` has
  // returned.
  await vi.waitFor(() => expect(health.blocked).toBe(true));
});

// The status is 200 and `auth` is 1, so only the text "Expired" tells. `fetchList` returns null
// here; it would reject if the list alone were refused.
it('counts as a refusal that an expired account is described in place of a list', async () => {
  provider.weather.on('player_api', { body: '{"user_info":{"auth":1,"status":"Expired"}}' });
  for (let time = 0; time < 3; time++) expect(await client.fetchList('channel')).toBeNull();
  expect(health.blocked).toBe(true);
});

it('pauses while connections break, and asks again after a while', async () => {
  provider.weather.on('player_api', { reset: true });
  for (let time = 0; time < 3; time++)
    await expect(client.playerApi('get_live_categories')).rejects.toMatchObject({ code: 'reset' });
  // A reset shows that something is there to break the connection, so the provider does not count
  // as unreachable.
  expect(health).toMatchObject({ blocked: false, paused: true, providerUnreachable: false });
  // Null in place of a rejection shows that nothing was sent.
  expect(await client.playerApi('get_live_categories')).toBeNull();

  provider.weather.clear();
  minutes(1);
  // One goes ahead, the others wait for what it finds.
  const answers = await Promise.all([1, 2].map(() => client.playerApi('get_live_categories')));
  expect(answers.map((answer) => answer !== null)).toEqual([true, false]);
  expect(health.paused).toBe(false);
});

it('blames no provider while the home is offline', async () => {
  const internet = vi.spyOn(platform.http, 'hasInternetFor').mockResolvedValue(false);
  // Nothing listens on this port, so the connection is refused at once.
  client.setCredentials(accountOf('demo', 'http://127.0.0.1:1'));
  const fail = () =>
    expect(client.playerApi('get_live_categories')).rejects.toMatchObject({ code: 'refused' });
  for (let time = 0; time < 3; time++) await fail();
  expect(health).toMatchObject({ paused: true, providerUnreachable: false });
  internet.mockResolvedValue(true);
  minutes(1);
  // One more failure is enough: the three from the time offline have been counted, and only the
  // missing internet kept them from being held against the provider.
  await fail();
  expect(health).toMatchObject({ paused: true, providerUnreachable: true });

  // Another account resets `health`, so the next request needs no wait.
  client.setCredentials(accountOf('demo'));
  expect(health).toMatchObject({ paused: false, providerUnreachable: false });
  expect(await client.playerApi('get_live_categories')).not.toBeNull();
});

it('leaves a provider that cannot be reached alone for a minute, and finds it again', async () => {
  vi.spyOn(platform.http, 'hasInternetFor').mockResolvedValue(true);
  const request = vi.spyOn(platform.http, 'request').mockRejectedValue(new Failure('dns'));
  const ask = () => client.xtreamAction('get_live_categories');
  for (let time = 0; time < 3; time++) await ask();
  // From here on the provider would answer, so the null that follows can only come from `health`.
  request.mockRestore();
  minutes(0.75);
  expect(await ask()).toBeNull();
  // 45 seconds were too few; with these 30 it is 75, which is more than the minute.
  minutes(0.5);
  expect(await ask()).not.toBeNull();
  expect(health).toMatchObject({ paused: false, providerUnreachable: false });
});

it('asks again although it was refused while the clock was ahead', async () => {
  const request = vi.spyOn(platform.http, 'request').mockRejectedValue(new Failure('dns'));
  vi.spyOn(platform.http, 'hasInternetFor').mockResolvedValue(true);
  minutes(120);
  for (let time = 0; time < 3; time++) await client.xtreamAction('get_live_categories');
  expect(health.providerUnreachable).toBe(true);
  request.mockRestore();
  // The failures now lie two hours ahead, so the time since then is negative. That must not pass
  // for a wait that is still going on.
  minutes(-120);
  expect(await client.xtreamAction('get_live_categories')).not.toBeNull();
});

it('drops what an earlier account is answered', async () => {
  const [first, second] = [provider.weather.hold('username=expired'), provider.weather.hold('username=demo')];
  client.setCredentials(accountOf('expired'));
  const refused = [1, 2, 3].map(() => client.xtreamAction('get_live_categories'));
  // The requests have to be under way before the account changes; otherwise they would not be
  // stale answers.
  await first.arrived;
  client.setCredentials(accountOf('demo'));
  const list = client.fetchList('movie');
  await second.arrived;
  client.setCredentials(accountOf('single'));
  first.release();
  second.release();
  expect(await Promise.all([...refused, list])).toEqual([null, null, null, null]);
  expect(health).toMatchObject({ blocked: false, lastSuccessAt: null });
});

// These responses arrive completely but cannot be used, so they give null and count neither as
// refusals nor as failures. A connection that breaks off rejects instead.
it.each([
  ['a page for people', { body: '<html>Welcome' }],
  ['an error', { status: 502 }],
  ['half a list', { body: '[{"series_id":1,"name":"Are' }],
])('answers nothing for %s', async (_, storm) => {
  provider.weather.on('player_api', storm);
  expect(await client.fetchList('series')).toBeNull();
  expect(await client.filmDetail(1)).toBeNull();
  expect(health).toMatchObject({ blocked: false, paused: false });
});

it('asks for a list again by itself when it came too soon after other requests', async () => {
  provider.weather.on('get_live', { status: 429, times: 2 });
  const lists = await Promise.all([client.fetchList('channel'), client.rowsOf('get_live_categories')]);
  expect(lists.every((list) => list !== null)).toBe(true);
  // Both requests start before either 429 is known, and each gets one of the two. So each waits
  // for the first retry interval of 10 seconds, and none reaches the 20 of the second.
  expect(pauses).toEqual([10_000, 10_000]);
});

it('stops to ask for programmes once the provider has had enough', async () => {
  const request = vi.spyOn(platform.http, 'request');
  provider.weather.on('get_short_epg', { status: 429 });
  const guides = await Promise.all([1, 2, 3].map((id) => client.guide.getShortEpg(id, 4)));
  expect(guides).toEqual([null, null, null]);
  // The first 429 keeps the other two from being sent. Unlike lists, programmes are not asked for
  // again.
  expect(request).toHaveBeenCalledOnce();
  expect(client.guide.isResting).toBe(true);
});

it('takes no provider for unreachable that is only slow with its guide', async () => {
  vi.spyOn(platform.http, 'request').mockRejectedValue(new Failure('timeout'));
  const fail = (action: string) =>
    expect(client.playerApi(action)).rejects.toMatchObject({ code: 'timeout' });
  // Four timeouts are more than the three that pause the client below, but those of the guide are
  // not reported to `health`.
  for (let time = 0; time < 4; time++) await fail('get_short_epg');
  expect(health.paused).toBe(false);
  for (let time = 0; time < 3; time++) await fail('get_series');
  expect(health.paused).toBe(true);
});

it('waits no longer than it makes sense', async () => {
  provider.weather.on('player_api', { silent: true });
  // Only these two are replaced, so that everything else in the platform runs on. The real ones
  // return before the rejection is awaited, since the client still checks the internet connection
  // after a failure.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const answer = client.playerApi('get_vod_info', {}, { timeoutMs: 4000 });
  vi.advanceTimersByTime(4000);
  vi.useRealTimers();
  await expect(answer).rejects.toMatchObject({ code: 'timeout' });
});

it('takes from a list what is a film', async () => {
  const rows = [
    null,
    'text',
    [],
    { stream_id: 'x' },
    { stream_id: '7', name: 5, stream_icon: {}, rating: [] },
  ];
  provider.weather.on('get_vod_streams', { body: JSON.stringify(rows) });
  const films = await client.fetchList('movie');
  // An array in `toMatchObject` must also have the same length, so this proves that the other four
  // rows are gone.
  expect(films?.items).toMatchObject([{ id: 7, name: '5', posterUrl: null, rating: null }]);
  // The same list after a server took out some rows.
  provider.weather.on('get_vod_streams', { body: JSON.stringify({ 1: rows[0], 4: rows[4] }) });
  expect((await client.fetchList('movie'))?.items).toMatchObject([{ id: 7 }]);
  // An object without any rows is a message and gives null, while an empty array is a valid list
  // without items.
  provider.weather.on('get_vod_streams', { body: '{"error":"none"}' });
  expect(await client.fetchList('movie')).toBeNull();
  provider.weather.on('get_series', { body: '[]' });
  expect((await client.fetchList('series'))?.items).toEqual([]);
});

it('takes "N/A" for nothing', async () => {
  // The unusable `plot` must not hide the `description`, and the names in an array are joined.
  const info = { plot: 'N/A', description: 'An arena.', genre: 'n/a', cast: '0', director: ['Ada', 'Ben'] };
  provider.weather.on('get_vod_info', { body: JSON.stringify({ info, movie_data: {} }) });
  expect(await client.filmDetail(1)).toMatchObject({
    plot: 'An arena.',
    genre: null,
    cast: null,
    director: 'Ada, Ben',
  });
});

it('keeps nothing of a list that breaks off', async () => {
  provider.weather.on('get_live_streams', { cutAfterBytes: 5000 });
  // The path matters: rows may already have been written when the connection breaks, and no
  // partial file may remain.
  await expect(client.fetchList('channel', { path: 'cache/live.json' })).rejects.toMatchObject({
    code: 'reset',
  });
  expect(await platform.files.facts('cache/live.json')).toBeNull();
});

it('reads the page of a series, however its episodes are filed', async () => {
  const series = await client.fetchList('series');
  for (const { id, rawName } of series!.items.slice(0, 12)) {
    const detail = (await client.seriesDetail(id))!;
    expect(detail.name).toBe(rawName);
    const episodes = [...detail.episodesBySeason].flatMap(([season, list]) =>
      list.map((episode) => [season, episode.season, episode.containerExtension, episode.videoWidth! > 0]),
    );
    // Without this, a series whose episodes were not found would pass the loop below unchecked.
    expect(episodes.length).toBeGreaterThan(0);
    // "mkv" differs from the default "mp4", so the extension must have been read from the answer.
    for (const [season, own, ...rest] of episodes) expect([own, ...rest]).toEqual([season, 'mkv', true]);
  }
});

it('reads an answer of any length in the same way', async () => {
  const short = { epg_listings: [{ id: '1', title: 'QQ==' }], '0': null };
  provider.weather.on('get_simple_data_table', { body: JSON.stringify(short) });
  expect(await client.guide.getSimpleDataTable(5)).toEqual(short.epg_listings);
  // About 358,000 bytes, above the 256 KiB up to which the page parses an answer itself. This one
  // is decoded by a worker and put together by `joinParts`. `more` lies three levels deep, where
  // `partsOf` stops splitting, so its nested values must arrive whole.
  const long = { epg_listings: Array.from({ length: 9000 }, (_, id) => ({ id, more: ['text', { id }] })) };
  provider.weather.on('get_simple_data_table', { body: JSON.stringify(long) });
  expect(await client.guide.getSimpleDataTable(5)).toEqual(long.epg_listings);
});
