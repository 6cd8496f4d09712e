/*
 * Starts the services in this process over one MemoryStore and drives the backend through its
 * calls, while services.weather silences, holds, cuts or replaces what the provider answers. The
 * accounts ada and bob are opened once and shared, so playlists, progress and notifications carry
 * over between tests, and several tests need what an earlier one left behind. Tests that need an
 * empty account open one of their own. Work that goes on after a response, such as counting, is
 * awaited by polling. The last test closes the services and starts them again on the same store,
 * so it belongs at the end.
 */
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { type Services, startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { addTestPlaylist, backendCaller, openAccountsClient, openTestAccount } from '../testing.ts';

type TestAccount = Awaited<ReturnType<typeof openTestAccount>>;
/**
 * Created outside the services so that the restart test can hand the same data to a second start.
 */
const store = new MemoryStore();
let services: Services;
/**
 * Both stay undefined until beforeAll has run, and the cast only hides that from the type checker.
 * Reading them while tests are still being collected would fail.
 */
let [ada, bob] = [] as unknown as [TestAccount, TestAccount];
beforeAll(async () => {
  services = await startServices({ store, provider: { entries: 600 } });
  ada = await openTestAccount(services, 'ada@example.org');
  bob = await openTestAccount(services, 'bob@example.org');
});
afterAll(async () => {
  // The test of marks and progress subscribes a realtime channel on this client and leaves it
  // open, so it is removed here before the server goes.
  await ada.client.removeAllChannels();
  await services.close();
});

/**
 * A function because services.settings exists only once beforeAll has run. Each caller also gets
 * its own object to spread and change.
 */
const demoPlaylist = () => ({
  name: 'Demo',
  type: 'XTREAM',
  url: services.settings.KORVELLO_DEMO_ADDRESS,
  username: services.settings.KORVELLO_DEMO_USER,
  password: services.settings.KORVELLO_DEMO_PASSWORD,
});

/**
 * The player calls in later tests mostly name no playlist and so answer for the active one, which
 * is why adding alone is not enough here.
 */
async function addDemo({ call }: TestAccount) {
  const { status, data } = await call('POST /playlists', demoPlaylist());
  expect(status).toBe(201);
  await call(`PUT /playlists/${data.playlist.id}/set-active`);
  return data.playlist.id as string;
}

describe('playlists', () => {
  it('resumes a count that a restart interrupted', async () => {
    // A store of its own lets the second start find just what the first one left, without the
    // shared accounts.
    const ownStore = new MemoryStore();
    const killed = await startServices({ store: ownStore, provider: { entries: 600 } });
    const { call, token } = await openTestAccount(killed, 'eve@example.org');
    // The playlist's address comes from the settings of the shared services, so their weather
    // applies, and their provider outlives the server that is closed below. The pattern matches
    // the list requests, while the add itself still gets through.
    services.weather.on('action=get_', { silent: true });
    const { id } = (await call('POST /playlists', demoPlaylist())).data.playlist;
    // The server has to close while the count still waits. Were the weather cleared first, the
    // count could finish and nothing would be left to resume.
    await killed.close();
    services.weather.clear();
    const restarted = await startServices({ store: ownStore, provider: { entries: 600 } });
    onTestFinished(() => restarted.close());
    await vi.waitFor(async () => {
      // The token was issued by the closed server, so this also requires that a session survives
      // the restart.
      const again = backendCaller(restarted, token);
      expect((await again(`GET /playlists/${id}/validation-status`)).data.isComplete).toBe(true);
      expect((await again(`GET /playlists/${id}`)).data.channelCount).toBeGreaterThan(0);
    });
  });

  it('gives a playlist that is deleted and added again its former id, and with it what was kept there', async () => {
    const { call } = await openTestAccount(services, 'again@example.org');
    const add = async (changes = {}) =>
      (await call('POST /playlists', { ...demoPlaylist(), ...changes })).data.playlist.id;
    const id = await add();
    await call(`PUT /playlists/${id}/set-active`);
    const film = { streamId: 7, mediaType: 'movie', title: 'Heat', positionMs: 60_000, durationMs: 90_000 };
    await call('PUT /watch-progress', film);
    await call(`POST /playlists/${id}/pinned-channels`, { channelIndex: 3, channelName: 'One' });
    // Yields the number of progress items and the pinned channels as one value, so the state
    // before the deletion can be compared whole with the state after it.
    const kept = async () => [
      (await call('GET /watch-progress')).data.items.length,
      (await call(`GET /playlists/${id}/pinned-channels`)).data,
    ];
    const before = await kept();
    await call(`DELETE /playlists/${id}`);
    expect(await add()).toBe(id);
    // Watch progress is read for the active playlist, and the deletion took that away. Without
    // this step the comparison would not look at the playlist that was added again.
    await call(`PUT /playlists/${id}/set-active`);
    expect(await kept()).toEqual(before);

    // The id stays with the playlist when that leads elsewhere.
    await call(`PUT /playlists/${id}`, { ...demoPlaylist(), username: 'single', password: 'single' });
    // The former id is still in use by the playlist that now logs in as "single", so the demo
    // login has to receive a new one.
    expect(await add()).not.toBe(id);
  });

  it('asks the provider, counts what it holds and hands out its way in', async () => {
    const id = await addDemo(ada);
    // The add answers before the count is done, so the status is asked again until it reports
    // completion. The counts read further down depend on it.
    await vi.waitFor(async () => {
      const { data } = await ada.call(`GET /playlists/${id}/validation-status`);
      expect(data).toMatchObject({ isComplete: true, status: 'ONLINE' });
    });
    // This answer carries activePlaylist at its top level and not under data, unlike most calls
    // here.
    const { activePlaylist } = await ada.call('GET /playlists/active');
    expect(activePlaylist).toMatchObject({ id, xtreamPassword: demoPlaylist().password, isValidated: true });
    expect(activePlaylist.channelCount).toBeGreaterThan(10);
    expect(activePlaylist.movieCount).toBeGreaterThan(100);
    const { data } = await ada.call('GET /player/bootstrap');
    expect(data.live.categories.length).toBeGreaterThan(0);
    const { channels } = (await ada.call('GET /player/live/channels')).data;
    expect(channels).toHaveLength(activePlaylist.channelCount);
    const grouped = (await ada.call('GET /player/live/channels?grouped=1')).data.channels;
    expect(grouped.length).toBeLessThan(channels.length);
    // Grouping may fold entries together but must lose none. Flattened again, the resolutions of
    // all groups add up to the ungrouped number of channels.
    expect(grouped.flatMap(({ resolutions }: { resolutions: object[] }) => resolutions)).toHaveLength(
      channels.length,
    );
    // Twelve channels are asked at once because one programme that is on now, in any of them, is
    // enough for the check below.
    const streamIds = channels.slice(0, 12).map((channel: { streamId: number }) => channel.streamId);
    const { epg } = (await ada.call('POST /player/live/epg/batch', { streamIds })).data;
    // Read after the guide has arrived. The start counts as inside the programme and the end does
    // not, so back-to-back programmes never both match.
    const now = Date.now();
    expect(Object.values(epg).flat()).toContainEqual(
      expect.toSatisfy(({ start, end }) => Date.parse(start) <= now && now < Date.parse(end)),
    );
  });

  it('keeps channels of one name apart when their guide ids and categories differ', async () => {
    const rows = [
      { stream_id: 1, name: 'Nova TV', epg_channel_id: 'nova.hr', category_id: '1' },
      { stream_id: 2, name: 'Nova TV', epg_channel_id: 'nova.bg', category_id: '2' },
      { stream_id: 3, name: 'Nova TV HD', epg_channel_id: 'Nova.bg@HD', category_id: '3' },
    ];
    // A server that has left rows out sends an object in place of the list.
    const withGaps = Object.fromEntries(rows.map((row) => [row.stream_id * 2, row]));
    // With times set to 1 the rule is used up by the next channel request, so no clear is needed.
    // The request goes to ada's active playlist, which the test before this one set.
    services.weather.on('action=get_live_streams', { body: JSON.stringify(withGaps), times: 1 });
    const { channels } = (await ada.call('GET /player/live/channels?grouped=1')).data;
    // Rows 1 and 2 share a name but not a guide id, so they stay apart. Row 3 joins row 2 because
    // "Nova.bg@HD" and "nova.bg" agree apart from case and the part after the @, although the
    // categories differ. Three rows thus become two groups, the second led by stream 3 with two
    // resolutions.
    expect(channels).toMatchObject([{ streamId: 1 }, { streamId: 3, resolutions: [{}, {}] }]);
  });

  it('counts the same through an M3U list and a portal', async () => {
    const { url, username, password } = demoPlaylist();
    // All three lead to the same provider, by login, by list link and by the MAC address of a box,
    // so differing counts can only come from how each kind is read.
    const sources = [
      demoPlaylist(),
      {
        name: 'List',
        type: 'M3U',
        url: `${url}/get.php?username=${username}&password=${password}&type=m3u_plus`,
      },
      { name: 'Box', type: 'MAC_PORTAL', url: `${url}/c/`, macAddress: '00:1A:79:00:00:01' },
    ];
    const counted = sources.map(async (source) => {
      const { id } = (await bob.call('POST /playlists', source)).data.playlist;
      // Validating answers with finished counts, so these can be compared without polling. The
      // playlists stay in bob's account, where the test of a provider going away picks one up.
      const { playlist } = (await bob.call(`POST /playlists/${id}/validate`)).data;
      return [playlist.channelCount, playlist.movieCount, playlist.seriesCount];
    });
    const [xtream, m3u, portal] = await Promise.all(counted);
    expect(m3u).toEqual(xtream);
    expect(portal).toEqual(xtream);
  });

  it('tells the programmes of a list from the guide that it names, but no replays', async () => {
    const { call } = await openTestAccount(services, 'gil@example.org');
    const { url, username, password } = demoPlaylist();
    const link = `${url}/get.php?username=${username}&password=${password}&type=m3u_plus`;
    const { id: playlistId } = (await call('POST /playlists', { name: 'List', type: 'M3U', url: link })).data
      .playlist;
    await call(`PUT /playlists/${playlistId}/set-active`);
    const account = `username=${username}&password=${password}`;
    // Asks the provider directly, past the backend, so the expected programme comes from the
    // source and not from the code under test.
    const ask = async (query: string) =>
      (await fetch(`${url}/player_api.php?${account}&action=${query}`)).json();
    const channels: { stream_id: string | number; epg_channel_id: string | null }[] =
      await ask('get_live_streams');
    // Only a channel with a guide id can be looked up in a guide, so the first one that has such
    // an id is taken.
    const streamId = Number(channels.find((channel) => channel.epg_channel_id)!.stream_id);
    const [now] = (await ask(`get_short_epg&stream_id=${streamId}`)).epg_listings;
    // An id that the provider does not list, so any programmes for it must be those that the
    // device sends below.
    const absent = 999_999_999;
    const programmes = [{ title: 'News', start: new Date(), stop: new Date(Date.now() + 3_600_000) }];
    await call('POST /live/device-epg', { playlistId, channels: [{ streamId: absent, programmes }] });
    // A busy machine may need longer than one call waits.
    const epg = await vi.waitUntil(async () => {
      const { epg } = (await call('POST /player/live/epg/batch', { streamIds: [streamId, absent] })).data;
      // Gives undefined while the listed channel has no programmes yet, which makes waitUntil ask
      // again. Once they are there, the whole answer is returned.
      return epg[streamId] && epg;
    });
    expect(epg[absent]).toMatchObject([{ title: 'News' }]);
    // The provider writes titles in Base64 and times in seconds, while the backend answers with
    // plain text and ISO times, so the expected values are converted first.
    expect(epg[streamId][0]).toMatchObject({
      title: Buffer.from(now.title, 'base64').toString(),
      start: new Date(now.start_timestamp * 1000).toISOString(),
    });
    expect(await call(`GET /player/live/epg/${streamId}/past`)).toMatchObject({ data: { programs: [] } });
  });

  it('forgets the login and the end of the subscription of a provider that was replaced', async () => {
    const { url, username, password } = demoPlaylist();
    const eve = await openTestAccount(services, 'eve@example.org');
    // The date lies in the past on purpose. If it outlived the change of provider, the new list
    // would carry the old subscription's end.
    const ended = { preValidated: true, expirationDate: '2020-01-31T00:00:00.000Z' };
    const added = await eve.call('POST /playlists?pre_validated=1', { ...demoPlaylist(), ...ended });
    const { id, expirationDate } = added.data.playlist;
    expect(expirationDate).toBe(ended.expirationDate);
    const link = `${url}/get.php?username=${username}&password=${password}&type=m3u_plus`;
    const { data } = await eve.call(`PUT /playlists/${id}`, { name: 'List', type: 'M3U', url: link });
    expect(data).toMatchObject({ id, type: 'M3U', url: link, status: 'ONLINE' });
    // A list link holds its login inside the address, so the separate fields of the former login
    // must be gone and not merely emptied.
    expect([data.username, data.expirationDate, data.liveUrlFormat]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
    // With the old password still there, a new name would count as another provider, which is checked.
    services.weather.on('/get.php', { status: 503 });
    // The list address now answers 503, so the rename can succeed only if it does not ask the
    // provider.
    const renamed = await eve.call(`PUT /playlists/${id}`, { name: 'Renamed', type: 'M3U', url: link });
    services.weather.clear();
    expect(renamed.data.name).toBe('Renamed');
  });

  it('forgets what it counted when the provider changes', async () => {
    const { call } = await openTestAccount(services, 'fay@example.org');
    const { id } = (await call('POST /playlists', demoPlaylist())).data.playlist;
    expect((await call(`POST /playlists/${id}/validate`)).data.playlist.movieCount).toBeGreaterThan(0);
    const other = { ...demoPlaylist(), username: 'single', password: 'single' };
    // The reset shows in the answer to the change itself, before a count of the new provider can
    // have filled the numbers again.
    expect((await call(`PUT /playlists/${id}`, other)).data).toMatchObject({
      movieCount: 0,
      lastUpdate: null,
    });
  });

  it('refuses to make a playlist the same as another one', async () => {
    const { call } = await openTestAccount(services, 'hal@example.org');
    await call('POST /playlists', demoPlaylist());
    const other = { ...demoPlaylist(), username: 'single', password: 'single' };
    const { id } = (await call('POST /playlists', other)).data.playlist;
    // Both playlists exist by now, and the edit would give the second one the address and login of
    // the first. The refusal has the same code as adding a duplicate.
    const refused = await call(`PUT /playlists/${id}`, demoPlaylist());
    expect(refused).toMatchObject({ status: 409, code: 'PLAYLIST_DUPLICATE' });
  });

  it('counts the new provider when the old one answers after the change', async () => {
    const { call } = await openTestAccount(services, 'gus@example.org');
    // Names the login as well as the action, so only the old provider's film list is held and the
    // "single" login is answered normally.
    const place = 'username=demo&password=demo&action=get_vod_streams';
    // The held body lists exactly one film. A final count of 1 would therefore show that the late
    // answer was used.
    const answer = services.weather.hold(place, { body: '[{"stream_id":1}]', times: 1 });
    const { id } = (await call('POST /playlists', demoPlaylist())).data.playlist;
    const other = { ...demoPlaylist(), username: 'single', password: 'single' };
    // Waits until the request for the old list has reached the provider. Changing the playlist
    // earlier could mean that the old count never got under way.
    await answer.arrived;
    await call(`PUT /playlists/${id}`, other);
    // Released only after the change is stored, so the old answer is sure to come too late.
    answer.release();
    await vi.waitFor(async () => {
      expect((await call(`GET /playlists/${id}/validation-status`)).data.isComplete).toBe(true);
      expect((await call(`GET /playlists/${id}`)).data.movieCount).toBeGreaterThan(1);
    });
  });

  it('counts a list that breaks off at once as a server that is away', async () => {
    // The extra output=cut in the link exists so that this rule meets no other request. Three
    // bytes are enough to start an answer but not to tell what it holds, hence the code for an
    // unreachable server and not the one for a page that is no list.
    services.weather.on('output=cut', { cutAfterBytes: 3 });
    const { url, username, password } = demoPlaylist();
    const link = `${url}/get.php?username=${username}&password=${password}&type=m3u_plus&output=cut`;
    const refused = await bob.call('POST /playlists', { name: 'x', type: 'M3U', url: link });
    services.weather.clear();
    expect(refused).toMatchObject({ status: 400, code: 'PLAYLIST_UNREACHABLE' });
  });

  it('reads guides in plain words and in Base64', async () => {
    const base64 = (text: string) => Buffer.from(text).toString('base64');
    const times = { start: '2026-03-09 14:00:00', end: '2026-03-09 15:00:00' };
    // "Star" is itself four letters of the Base64 alphabet, so the title alone cannot settle how
    // it is written. Its description has a space, which plain Base64 has not. "Elle" arrives as
    // "RWxsZQ==" with an empty description and still has to be decoded.
    const written = [
      { ...times, title: 'Star', description: 'A singer' },
      { ...times, title: base64('Elle'), description: '' },
      { ...times, title: base64('Été'), description: base64('Un film de vacances') },
    ];
    services.weather.on('get_short_epg', { body: JSON.stringify({ epg_listings: written }) });
    const { epg } = (await ada.call('POST /player/live/epg/batch', { streamIds: [1] })).data;
    services.weather.clear();
    expect(epg[1].map(({ title }: { title: string }) => title)).toEqual(['Star', 'Elle', 'Été']);
  });

  it("reads guide times without timestamps on the provider's clock, in winter and in summer", async () => {
    // Both entries show the same wall-clock time and carry no timestamp, so the backend has to
    // work out the offset by itself.
    const written = ['2026-01-09 14:00:00', '2026-07-09 14:00:00'].map((start) => ({ start, end: start }));
    services.weather.on('get_short_epg', { body: JSON.stringify({ epg_listings: written }) });
    const { epg } = (await ada.call('POST /player/live/epg/batch', { streamIds: [1] })).data;
    services.weather.clear();
    // 14:00 becomes +01:00 in January and +02:00 in July. The offset is found for each date, so
    // one fixed offset for the provider would fail one of the two.
    expect(epg[1]).toMatchObject([
      { start: '2026-01-09T14:00:00+01:00' },
      { start: '2026-07-09T14:00:00+02:00' },
    ]);
  });

  it('tells when the provider goes away and comes back', async () => {
    // Takes a playlist that the test comparing the three kinds of source left in this account, so
    // this test cannot run by itself.
    const id = (await bob.call('GET /playlists')).data.playlists[0].id;
    services.weather.on('/player_api.php', { status: 503 });
    expect((await bob.call(`POST /playlists/${id}/quick-check`)).data).toEqual({
      status: 'OFFLINE',
      transient: true,
    });
    // Moves the clock on by three minutes. Only Date is faked, so the timers that requests and
    // polling rely on keep running.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 180_000 });
    // The same failure counts as passing at first and as lasting once it is still there 180
    // seconds later.
    expect((await bob.call(`POST /playlists/${id}/quick-check`)).data.transient).toBe(false);
    services.weather.clear();
    expect((await bob.call(`POST /playlists/${id}/quick-check`)).data.status).toBe('ONLINE');
    const { notifications, unreadCount } = (await bob.call('GET /system/notifications')).data;
    const types = notifications.map(({ type }: { type: string }) => type);
    // Newest first. Three checks gave two notifications, because the first failure was still
    // transient and was not announced.
    expect([unreadCount, types]).toEqual([2, ['PLAYLIST_ONLINE', 'PLAYLIST_OFFLINE']]);
  });

  // The bodies are functions because this table is built before beforeAll has run, when services
  // is still undefined. The last row relies on the demo playlist that ada already has.
  it.each([
    ['a wrong password', () => ({ ...demoPlaylist(), username: 'x' }), 400, 'PLAYLIST_LOGIN_REFUSED'],
    ['no server', () => ({ ...demoPlaylist(), url: 'http://127.0.0.1:9' }), 400, 'PLAYLIST_UNREACHABLE'],
    [
      'a page in place of a list',
      () => ({ name: 'x', type: 'M3U', url: `${services.mailsAddress}` }),
      400,
      'PLAYLIST_NOT_A_LIST',
    ],
    [
      'a box that the portal does not know',
      () => ({ ...demoPlaylist(), type: 'MAC_PORTAL', macAddress: '00:1A:79:00:00:09' }),
      400,
      'PLAYLIST_LOGIN_REFUSED',
    ],
    ['the same one again', demoPlaylist, 409, 'PLAYLIST_DUPLICATE'],
  ])('refuses %s', async (_, body, status, code) => {
    const refused = await ada.call('POST /playlists', body());
    expect(refused).toMatchObject({ status, success: false, message: expect.any(String) });
    expect(refused.code).toBe(code);
  });
});

it('tells a second device that somebody watches', async () => {
  const single = { ...demoPlaylist(), name: 'Single', username: 'single', password: 'single' };
  const { id: playlistId } = (await ada.call('POST /playlists', single)).data.playlist;
  await ada.call(`PUT /playlists/${playlistId}/set-active`);
  /** Two countries can have a channel of one name. */
  let streamId = 6;
  // Each call raises streamId before use, so the phone registers 7 and the tv 8 under the same
  // name. The device is told apart by its header alone, as both use ada's account.
  const register = (device: string, id = playlistId) =>
    ada.call(
      'POST /player/stream-sentrel',
      { playlistId: id, streamType: 'live', streamId: ++streamId, streamName: 'News' },
      { 'X-Device-Id': device, 'X-Device-Name': `My ${device}` },
    );
  expect((await register('phone')).data.conflict).toBe(false);
  expect((await register('tv')).data).toMatchObject({
    conflict: true,
    activeDevice: { deviceName: 'My phone' },
  });
  // The newest comes first. Equal names give equal channel keys, yet the two streams stay separate
  // entries.
  expect((await ada.call('GET /player/live/recent')).data.channels).toEqual([
    { streamId: 8, channelKey: 'news' },
    { streamId: 7, channelKey: 'news' },
  ]);
  // The device left after that response.
  const now = Date.now();
  // 75 seconds without a sign from the tv are enough for its registration to lapse, so the phone
  // meets no conflict.
  vi.spyOn(Date, 'now').mockImplementation(() => now + 75_000);
  expect((await register('phone')).data.conflict).toBe(false);

  const list = { name: 'Free', type: 'M3U', url: 'http://tv.example/list.m3u', preValidated: true };
  const free = (await ada.call('POST /playlists?pre_validated=1', list)).data.playlist;
  // This playlist has no login of its own, and here two devices may watch at once.
  for (const device of ['phone', 'tv']) expect((await register(device, free.id)).data.conflict).toBe(false);
});

it('answers for the playlist that a call names, whatever another device has made active', async () => {
  const { call } = await openTestAccount(services, 'ivy@example.org');
  const { url } = demoPlaylist();
  const first = await addTestPlaylist(call, demoPlaylist());
  // Added last, so this is the active playlist from here on, and calls without the header answer
  // for it.
  const second = await addTestPlaylist(call, { ...demoPlaylist(), username: 'single', password: 'single' });
  const onFirst = { 'X-Playlist-Id': first };
  await call('POST /bookmarks', { streamId: 7, mediaType: 'movie', title: 'Dune' }, onFirst);
  // The bookmark was stored under the first playlist, so a call that names none, and so means the
  // second, must not see it.
  expect((await call('GET /bookmarks')).data.items).toEqual([]);
  const named = await call('GET /bookmarks', undefined, onFirst);
  expect([named.data.items.length, named.headers.get('x-playlist-id')]).toEqual([1, first]);
  const { data, headers } = await call('GET /player/vod/stream-url/7', undefined, onFirst);
  // The login in the address shows which playlist answered: demo for the first, where the active
  // one would give single.
  expect(data.streamUrl).toBe(`${url}/movie/demo/demo/7.mp4`);
  expect(headers.get('x-playlist-id')).toBe(first);
  await call(`PUT /playlists/${first}/live-format`, { liveUrlFormat: 'short' });
  const channel = await call('GET /player/live/stream-url/7', undefined, onFirst);
  // The short format leaves out both the folder and the file ending, so stream 7 is just the login
  // followed by its number.
  expect(channel.data.streamUrl).toBe(`${url}/demo/demo/7`);
  // The header steers where a call looks but does not change what is active, so this still names
  // the second playlist.
  expect((await call('GET /playlists/active', undefined, onFirst)).activePlaylist.id).toBe(second);
});

it('lets one profile choose another playlist and leaves the others what they had', async () => {
  const { call } = await openTestAccount(services, 'liv@example.org');
  // Sent with a call, this header makes it act for the child. Calls without it act for the
  // account's main profile.
  const child = { 'X-Profile-Id': (await call('POST /profiles', { name: 'Kim' })).data.id };
  const activeOf = async (headers = {}) =>
    (await call('GET /playlists/active', undefined, headers)).activePlaylist.id;
  const home = await addTestPlaylist(call, demoPlaylist());
  const hidden = { playlistId: home, kind: 'movies', categoryIds: ['7'] };
  await call(`PUT /profiles/${child['X-Profile-Id']}/hidden-categories`, hidden);
  // The child has chosen nothing yet and so shares the playlist that was made active for the
  // account.
  expect(await activeOf(child)).toBe(home);
  const film = { streamId: 7, mediaType: 'movie', title: 'Heat', positionMs: 60_000, durationMs: 90_000 };
  await call('PUT /watch-progress', film, child);
  const other = await addTestPlaylist(call, { ...demoPlaylist(), username: 'single', password: 'single' });
  // The second playlist was made active without the child's header, so only the main profile moves
  // to it.
  expect([await activeOf(), await activeOf(child)]).toEqual([other, home]);
  // The hidden categories are asked for under the playlist that the child has active, so they are
  // found only if that is still the first one.
  const path = `/profiles/${child['X-Profile-Id']}/hidden-categories?playlistId=${await activeOf(child)}`;
  expect((await call(`GET ${path}`)).data.movies).toEqual(['7']);
  expect((await call('GET /watch-progress', undefined, child)).data.items).toHaveLength(1);

  // The subscription of that playlist ends, so both have the one that is left.
  services.provider.viewers.change('demo', { status: 'Expired' });
  onTestFinished(() => services.provider.viewers.change('demo', { status: 'Active' }));
  // The backend learns of the end only by asking the provider, which this check makes it do.
  await call(`POST /playlists/${home}/quick-check`);
  expect([await activeOf(), await activeOf(child)]).toEqual([other, other]);
  // An ended subscription moves profiles away by itself but does not forbid choosing the playlist
  // again, and the choice touches this profile alone.
  await call(`PUT /playlists/${home}/set-active`, undefined, child);
  expect([await activeOf(), await activeOf(child)]).toEqual([other, home]);
  await call(`DELETE /playlists/${other}`);
  // With the other playlist deleted, the main profile falls back to the one that is left, even
  // though its subscription is still expired at this point.
  expect([await activeOf(), await activeOf(child)]).toEqual([home, home]);
});

it('takes "N/A" in a film\'s details for nothing', async () => {
  const { call } = await openTestAccount(services, 'joy@example.org');
  await addTestPlaylist(call, demoPlaylist());
  const details = { info: { plot: 'N/A', genre: 'Drama' }, movie_data: { stream_id: 7, name: 'Arena' } };
  services.weather.on('get_vod_info', { status: 200, body: JSON.stringify(details), times: 1 });
  const { movie } = (await call('GET /player/vod/movie/7')).data;
  // Only the field holding "N/A" is dropped. The genre beside it must come through, so the answer
  // is not rejected as a whole.
  expect([movie.name, movie.genre, movie.plot]).toEqual(['Arena', 'Drama', undefined]);
});

it('keeps marks and progress, and tells the other devices', async () => {
  const received = vi.fn();
  const wish = {
    event: '*',
    schema: 'public',
    table: 'bookmarks',
    filter: `user_id=eq.${ada.userId}`,
  } as const;
  const channel = ada.client.channel('rt').on('postgres_changes', wish, received);
  // A change made before the channel is joined would not be delivered, so the first bookmark has
  // to wait for this state.
  await new Promise<void>((resolve) => channel.subscribe((state) => state === 'SUBSCRIBED' && resolve()));
  const mark = { streamId: 5, mediaType: 'movie', title: 'The Harbour of Salt' };
  expect((await ada.call('POST /bookmarks', mark)).status).toBe(201);
  expect((await ada.call('GET /bookmarks')).data.items).toMatchObject([{ stream_id: 5, title: mark.title }]);
  await ada.call('DELETE /bookmarks/5/movie');
  // The events travel over their own connection and may arrive after the call has answered, hence
  // the polling. Their order matters as well as their number.
  await vi.waitFor(() =>
    expect(received.mock.calls.map(([{ eventType }]) => eventType)).toEqual(['INSERT', 'DELETE']),
  );

  const episode = { streamId: 11, mediaType: 'episode', title: 'The Wolves', seriesId: 3, durationMs: 1000 };
  const upcomingEpisodes = [
    { id: 11, season: 1, episode: 1, ext: 'mkv' },
    { id: 12, season: 1, episode: 2, ext: 'mkv' },
  ];
  // 950 of 1000 ms counts as watched to the end, so the next of the upcoming episodes, 12, is put
  // into the list at position 0.
  const seen = await ada.call('PUT /watch-progress', { ...episode, positionMs: 950, upcomingEpisodes });
  expect(seen.data.nextEpisodeInserted).toMatchObject({ stream_id: 12, episode_number: 2, position_ms: 0 });
  // The upcoming list now holds only episode 12 itself, so there is nothing to insert after it.
  const last = { ...episode, streamId: 12, positionMs: 950, upcomingEpisodes: upcomingEpisodes.slice(1) };
  const save = async (body: object) => (await ada.call('PUT /watch-progress', body)).data;
  // Nothing follows this series, so it does not wait in the list.
  expect(await save(last)).toEqual({});
  const stored = async () =>
    (await ada.call('GET /watch-progress')).data.items.map(
      (row: { stream_id: number; position_ms: number }) => [row.stream_id, row.position_ms],
    );
  // Most recent first. Episode 12 appears once, as its real position replaced the 0 that was
  // inserted for it.
  expect(await stored()).toEqual([
    [12, 950],
    [11, 950],
  ]);

  // The next episode is named by its place, not by the ids. One that was watched in another version stays as it is.
  const uhd = { ...episode, seriesId: 4, seasonNumber: 1 };
  // Episode 3 is begun as stream 23 of another series id, standing for a different version of the
  // same show.
  await save({ ...uhd, streamId: 23, episodeNumber: 3, positionMs: 400 });
  const upcoming = [2, 3].map((number) => ({ id: 10 + number, season: 1, episode: number }));
  // Episode 3 would be next as stream 13, but its place in the season is already taken by stream
  // 23, so nothing is inserted.
  expect(await save({ ...last, streamId: 99, upcomingEpisodes: upcoming })).toEqual({});
  // Stream 99 was saved last and stands first, which leaves 23 at index 1 with its 400 ms
  // untouched.
  expect((await stored())[1]).toEqual([23, 400]);
  // Frees the place of episode 3, so that the same kind of save now does insert stream 13.
  await ada.call('DELETE /watch-progress/23/episode');
  expect((await save({ ...last, upcomingEpisodes: upcoming })).nextEpisodeInserted).toMatchObject({
    stream_id: 13,
  });

  // A slow moment does not make a device's own position outdated, nor does an episode that nobody has watched.
  const put = (streamId: number, device: string) =>
    ada.call(
      'PUT /watch-progress',
      { ...episode, streamId, positionMs: 10, ageMs: 60_000 },
      { 'X-Device-Id': device },
    );
  // Makes the tv the last device to save episode 11, with a position newer than the minute-old
  // ones that put sends.
  await ada.call('PUT /watch-progress', { ...episode, positionMs: 500 }, { 'X-Device-Id': 'tv' });
  // Both are accepted: episode 11 because the newer position came from the same device, and 13
  // because it was only inserted and never played.
  expect([await put(11, 'tv'), await put(13, 'tv')]).toMatchObject([{ status: 200 }, { status: 200 }]);
  // The accepted put above replaced the position, so a fresh one from the tv is needed before the
  // phone tries.
  await ada.call('PUT /watch-progress', { ...episode, positionMs: 500 }, { 'X-Device-Id': 'tv' });
  // The phone's position is 60 seconds old, and another device has saved a newer one since, so it
  // is refused instead of setting the viewer back to 10 ms.
  expect(await put(11, 'phone')).toMatchObject({ status: 409, code: 'OUTDATED' });

  await ada.call('POST /player/live/favorites', { channelName: 'Canal+_Sport-HD' });
  // The key is in lower case with separators turned into spaces and the quality mark dropped, but
  // the plus stays because it belongs to the name.
  expect((await ada.call('GET /player/live/favorites')).data.favorites).toEqual([
    { channelKey: 'canal+ sport' },
  ]);
});

it('signs a television in with a code', async () => {
  // The empty token stands for a device that nobody has signed in yet, so pairing must work
  // without an account.
  const television = backendCaller(services, '');
  const { code } = (await television('POST /tv/pair')).data;
  expect((await television(`GET /tv/pair/${code}/status`)).data.status).toBe('waiting');
  expect((await ada.call(`POST /tv/pair/${code}/validate`)).success).toBe(true);
  // The same status call that said "waiting" hands out the refresh token once a signed-in account
  // has confirmed the code.
  const { refreshToken } = (await television(`GET /tv/pair/${code}/status`)).data;
  const { auth } = openAccountsClient(services);
  // Exchanging the token for a session proves whose account the television got, which the status
  // answer alone would not show.
  expect((await auth.refreshSession({ refresh_token: refreshToken })).data.user?.id).toBe(ada.userId);
  // The code is used up, so a second account cannot take over a pairing that is already confirmed.
  expect((await bob.call(`POST /tv/pair/${code}/validate`)).status).toBe(409);
});

it("calls a profile by its account's name, or else by a word of the viewer's language", async () => {
  const named = async (language: string) =>
    (await ada.call('GET /profiles', undefined, { 'Accept-Language': language })).data[0].name;
  // The same profile gives two names in a row, so the word is chosen for each request and not
  // stored by the first one.
  expect([await named('fr-FR'), await named('en')]).toEqual(['Principal', 'Main']);
  await ada.client.auth.updateUser({ data: { display_name: 'Ada' } });
  expect(await named('fr-FR')).toBe('Ada');
});

it("never touches another account's data", async () => {
  const [playlist] = (await ada.call('GET /playlists')).data.playlists;
  const profile = (await ada.call('POST /profiles', { name: 'Kids' })).data;
  // Reads everything through ada's own calls, so that any trace of bob's attempts would show when
  // it is taken again at the end.
  const snapshot = async () => {
    const calls = ['GET /playlists', 'GET /profiles', 'GET /watch-progress', 'GET /player/live/favorites'];
    return Promise.all(calls.map(async (order) => (await ada.call(order)).data));
  };
  const before = await snapshot();
  const headers = { 'X-Profile-Id': profile.id };
  // Each order carries an id that exists but belongs to ada. The expected 404 is what an unknown
  // id would give, so the answer does not reveal that the id is real.
  for (const order of [
    `GET /playlists/${playlist.id}`,
    `PUT /playlists/${playlist.id}/set-active`,
    `DELETE /playlists/${playlist.id}`,
    `POST /playlists/${playlist.id}/client-health`,
    `PUT /profiles/${profile.id}`,
    `DELETE /profiles/${profile.id}`,
    `GET /profiles/${profile.id}/hidden-categories?playlistId=1`,
  ])
    expect((await bob.call(order, order.startsWith('GET') ? undefined : { ok: false }, headers)).status).toBe(
      404,
    );
  // Reading with a foreign profile falls back to the caller's own main profile, whose id equals
  // the user id, and the response header says so.
  const { data, headers: answered } = await bob.call('GET /watch-progress', undefined, headers);
  expect(data.items).toEqual([]);
  expect(answered.get('x-profile-fallback')).toBe(bob.userId);
  // Deleting does not follow that fallback, because it would clear the progress of a profile that
  // the caller did not name.
  const refused = await bob.call('DELETE /watch-progress', undefined, headers);
  expect([refused.status, refused.headers.get('x-profile-fallback')]).toEqual([404, bob.userId]);
  // Without the foreign profile the same call succeeds, so the 404 above came from the header and
  // not from the call itself.
  expect((await bob.call('DELETE /watch-progress')).status).toBe(200);
  expect(await snapshot()).toEqual(before);
});

it.each([
  ['nothing', undefined],
  ['half a text', '{"name": "x'],
  ['a list', '[1, 2]'],
  [
    'wrong types',
    JSON.stringify({ id: [], streamId: '7', events: {}, name: 5, url: {}, type: 1, streamIds: 1 }),
  ],
])('answers every call that brings %s', async (_, body) => {
  const { backend: app, accounts } = services;
  // A new guest for each body, since the calls below include ones that change or delete what the
  // account has.
  const visitor = await accounts.signUpGuest({});
  const { access_token: token } = await accounts.startSession(visitor.id);
  // Taken from the router itself, so a call added later is covered without a change here.
  const calls = app.routes.filter(({ method, path }) => method !== 'ALL' && path !== '/auth/account');
  // Guards the loop: if the filter matched nothing, the test would pass without asking anything.
  expect(calls.length).toBeGreaterThan(70);
  for (const { method, path } of calls) {
    // A request with the method GET may not have a body, and building one would throw.
    const sent = method === 'GET' ? {} : { body };
    const headers = { Authorization: `Bearer ${token}` };
    // Each path parameter becomes a broken escape: %F0 opens a four-byte UTF-8 character that the
    // x cannot continue, so decoding it strictly fails. The calls must cope with that as well as
    // with the body.
    const answer = await app.request(path.replace(/:\w+/g, '%F0x'), {
      method,
      headers,
      ...sent,
    } as RequestInit);
    const result = (await answer.json()) as object;
    // The path is part of the compared pair only so that a failure names the call. Refusals below
    // 500 are fine, as the server must merely not break.
    expect([path, answer.status]).toEqual([path, expect.toSatisfy((status) => status < 500)]);
    if (answer.status >= 400) expect(result).toMatchObject({ success: false, message: expect.any(String) });
  }
});

it('says of a call it does not know that there is none', async () => {
  expect(await ada.call('GET /unheard/of')).toMatchObject({ status: 404, success: false, code: 'NOT_FOUND' });
});

it('has all of it after a restart', async () => {
  // Takes the caller as a parameter because ada.call belongs to the services that are about to
  // close.
  const snapshot = async (call: TestAccount['call']) => {
    const orders = ['GET /playlists', 'GET /profiles', 'GET /watch-progress', 'GET /player/live/favorites'];
    return Promise.all(orders.map(async (order) => (await call(order)).data));
  };
  const before = await snapshot(ada.call);
  await services.close();
  // Assigned to the shared variable so that afterAll closes the running server and not the one
  // already closed. Ada's old token is used again below, so sessions must outlast the restart too.
  services = await startServices({ store, provider: { entries: 600 } });
  // The first request may still get a connection to the closed server, whose port is used again.
  await vi.waitFor(async () => expect(await snapshot(backendCaller(services, ada.token))).toEqual(before));
});
