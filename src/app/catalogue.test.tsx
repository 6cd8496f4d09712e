/*
 * Runs the whole app against services started in the same process and checks what its film, series
 * and channel stores show, keep and store. The tests steer the answers through `embedded.weather`,
 * whose rules make matching requests late, silent, broken or held until they are released. Most of
 * them sign in through `openWithPlaylists` and then read the stores through `listsOf`, `storesOf`
 * and `shownBy`. The services are shared by the tests, so users pile up during the run while
 * weather rules end with each test. The order in a test matters: a rule has to be set before the
 * request that it should meet.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { pathTo } from '#core/net/path_to.ts';
import { pause } from '#core/wait_at_most.ts';
import { isWholeDetail } from '#features/catalogue';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { renderApp } from './testing/render_app.tsx';

let embedded: Services;
// Addresses are not confirmed, because `openWithPlaylists` registers a user and goes straight on
// to the profiles and playlists without a confirming step.
beforeAll(async () => {
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
afterAll(() => embedded.close());
// A rule left over from one test would disturb the requests of the next one, since both talk to
// the same services.
afterEach(() => embedded.weather.clear());

type App = Awaited<ReturnType<typeof renderApp>>;
const FOLDER = 'cache/catalog_cache';
/** Films, series and channels. */
const FILES_A_PLAYLIST = 3;
/**
 * `data` is what an earlier app has left on its device. Passing it on makes the new app start as
 * the same device after a restart; without it, the device is new.
 */
const open = (device: { data?: string; ramMb?: number } = {}) =>
  renderApp('', { launch: { settings: embedded.settings }, ...device });

/**
 * Makes each address differ, as the users of earlier tests still exist in the shared services.
 */
let accounts = 0;
/** Signs in a new user with these playlists of the embedded provider; the first is active. */
async function openWithPlaylists(names: string[], device: { ramMb?: number } = {}) {
  const app = await open(device);
  const { auth, http, playlists, catalogueStart, playlistSwitcher, profiles } = app.services;
  await auth.register(`user${++accounts}@example.org`, 'correct horse');
  await profiles.bootstrap();
  profiles.restoreActiveProfile();
  const { KORVELLO_DEMO_ADDRESS: address, KORVELLO_DEMO_USER: username } = embedded.settings;
  const password = embedded.settings.KORVELLO_DEMO_PASSWORD;
  const list = `${address}/get.php?username=${username}&password=${password}&type=m3u_plus`;
  // The place in `names` decides the kind: with ['Server', 'List'], place 0 becomes an XTREAM
  // account and place 1 an M3U list. Both read from the same provider with the same login, so
  // differences between them come from the kind and not from the content.
  for (const [at, name] of names.entries()) {
    // Every second one is read by the device itself.
    const source =
      at % 2
        ? { type: 'M3U' as const, url: list }
        : { type: 'XTREAM' as const, url: address, username, password };
    await http.post(pathTo('/playlists', { pre_validated: '1' }), { name, ...source, preValidated: true });
  }
  await playlists.loadPlaylists({ force: true });
  // Looks a playlist up by name, so the names in one test must differ. An unknown name throws here
  // instead of passing an undefined id on.
  const idOf = (name: string) => playlists.playlists.find((playlist) => playlist.name === name)!.id;
  await playlistSwitcher.switchPlaylist(idOf(names[0]!));
  await catalogueStart.loadCatalogue();
  await whenFresh(app);
  return { app, idOf };
}

/**
 * Films, series, channels, in the same order as `storesOf`, because the tests compare by place.
 * These are the arrays of the stores themselves, not copies, so a test can tell by identity
 * whether a store has replaced its list.
 */
const listsOf = ({ services: { films, series, liveTv } }: App) => [
  films.items,
  series.items,
  liveTv.channels,
];
const storesOf = ({ services: { films, series, liveTv } }: App) => [films, series, liveTv];
/**
 * `isLoaded` stays false while a store shows just its stored copy, as the first test checks.
 * Waiting for it therefore means waiting for lists that the provider has answered, not for lists
 * that are merely visible.
 */
const whenFresh = (app: App) =>
  vi.waitFor(() => expect(storesOf(app).map(({ isLoaded }) => isLoaded)).toEqual([true, true, true]));
/**
 * The extra 1 cuts off the slash after the folder. Names are sorted so that comparisons do not
 * depend on the order of the listing.
 */
const filesOf = async ({ platform }: App) =>
  (await platform.files.list(FOLDER)).map(({ path }) => path.slice(FOLDER.length + 1)).sort();
const whenStored = (app: App, playlistId: string) =>
  vi.waitFor(async () => {
    // A name that ends in ".tmp" does not count as stored. Without this filter, a file that is
    // still being written could complete the three too early.
    const whole = (await filesOf(app)).filter((name) => name.includes(playlistId) && !name.endsWith('.tmp'));
    expect(whole).toHaveLength(FILES_A_PLAYLIST);
  });

it('stands before a silent provider answers, and stays when it answers rubbish', async () => {
  const { app, idOf } = await openWithPlaylists(['Home']);
  await whenStored(app, idOf('Home'));
  const counts = listsOf(app).map(({ length }) => length);
  // Guards the comparison below: with empty lists, an app that restored nothing would pass as
  // well.
  expect(Math.min(...counts)).toBeGreaterThan(10);
  const { data } = app.platform;
  await app.services.cacheManager.allCacheKeys();
  await app.platform.stop();

  // Younger lists are not asked for.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  embedded.weather.on('player_api.php', { silent: true });
  embedded.weather.on('/player/', { silent: true });
  const again = await open({ data });
  await vi.waitFor(() => expect(listsOf(again).map(({ length }) => length)).toEqual(counts));
  // The stored lists are visible while the provider is silent, yet they count neither as loading
  // nor as loaded.
  expect(storesOf(again).every(({ isLoading, isLoaded }) => !isLoading && !isLoaded)).toBe(true);

  const { films, liveTv, series, playlists } = again.services;
  embedded.weather.clear();
  await playlists.loadPlaylists({ force: true });
  const held = listsOf(again);
  const kept = await again.platform.files.list(FOLDER);
  // Three kinds of rubbish: valid JSON without any content, an answer that breaks off after 2000
  // bytes, and a page that is no JSON at all. `force` makes the stores ask in each round, although
  // they already hold lists.
  for (const storm of [{ body: '[]' }, { cutAfterBytes: 2000 }, { body: '<html>Welcome' }]) {
    embedded.weather.clear();
    embedded.weather.on('player_api.php', storm);
    await Promise.all([
      films.loadItems({ force: true }),
      series.loadItems({ force: true }),
      liveTv.loadChannels({ force: true }),
    ]);
    // Compares by identity, so a store that rebuilt an equal list from its cache would fail too.
    // The stored files must not change either, or the damage would show after the next start.
    expect(listsOf(again).map((list, i) => list === held[i])).toEqual([true, true, true]);
  }
  expect(await again.platform.files.list(FOLDER)).toEqual(kept);
});

/** The two kinds of playlist number their categories differently, which shows where an item came from. */
const marksOf = (items: readonly { name: string; categoryId: string | null }[]) =>
  items.map(({ name, categoryId }) => `${categoryId} ${name}`);
/**
 * Takes a snapshot of plain values. The set of hidden categories is copied and the other lists are
 * mapped to new ones, so later switches cannot alter what the test has put aside.
 */
const shownBy = (app: App) => ({
  items: listsOf(app).map(marksOf),
  categories: storesOf(app).map(({ categories }) => categories.map(({ id }) => id)),
  hidden: [...app.services.hiddenCategories.current.live],
  favourites: marksOf(app.services.liveTv.favouriteChannels()),
  recents: marksOf(app.services.liveTv.recentChannels()),
});

it('keeps nothing of the playlists that were switched through', async () => {
  const names = ['One', 'Two'];
  const { app, idOf } = await openWithPlaylists(names);
  const { playlistSwitcher, liveTv, hiddenCategories } = app.services;
  await liveTv.toggleLiveFavourite(liveTv.channels[0]!);
  const own = new Map<string, ReturnType<typeof shownBy>>();
  for (const [at, name] of names.entries()) {
    await playlistSwitcher.switchPlaylist(idOf(name));
    await whenFresh(app);
    // The index differs for each playlist: the first hides its category 0 and records channel 0,
    // the second takes category 1 and channel 1. That way a leak from one to the other becomes
    // visible.
    await hiddenCategories.toggleHiddenCategories('live', liveTv.categories[at]!.id);
    liveTv.recordRecentChannel(liveTv.channels[at]!);
    // The favourite was set once, under the first playlist, but is expected under both. Its mark
    // still differs, because the category id comes from the playlist that is active.
    await vi.waitFor(() => expect(liveTv.favouriteChannels()).toHaveLength(1));
    await whenStored(app, idOf(name));
    own.set(name, shownBy(app));
  }
  // A precondition of the rest: if a part were equal in both playlists, finding it later would not
  // prove whose it is.
  for (const part of ['items', 'categories', 'hidden', 'favourites', 'recents'] as const)
    expect(own.get('One')![part]).not.toEqual(own.get('Two')![part]);

  // Each switch ends with what is stored, while the refresh behind it is still waiting for the provider.
  embedded.weather.on('player_api.php', { lateMs: 100 });
  // Even rounds go to 'One' and odd ones to 'Two', so the tenth, with `time` 9, ends on 'Two'. The
  // waits after the loop rely on this.
  for (let time = 0; time < 10; time++) {
    const name = names[time % 2]!;
    await playlistSwitcher.switchPlaylist(idOf(name));
    // Checked without waiting, so items and hidden categories must be right at the moment the
    // switch resolves. Categories, favourites and recents may follow, and are awaited after the
    // loop.
    expect(shownBy(app)).toMatchObject({ items: own.get(name)!.items, hidden: own.get(name)!.hidden });
  }
  await whenFresh(app);
  await vi.waitFor(() => expect(shownBy(app)).toEqual(own.get('Two')));
  // Two playlists with three files each make six. Here ".tmp" files count as well, so an
  // unfinished write that was left behind would show.
  await vi.waitFor(async () => expect(await filesOf(app)).toHaveLength(2 * FILES_A_PLAYLIST));

  // The stored copy of the other playlist holds only its own items, too.
  embedded.weather.on('player_api.php', { status: 503 });
  await playlistSwitcher.switchPlaylist(idOf('One'));
  await vi.waitFor(() => expect(shownBy(app)).toEqual(own.get('One')));
});

// The number is the place in `names` and thereby chooses the kind: 0 activates the XTREAM account,
// 1 the M3U list.
it.each([
  ['an account', 0],
  ['a plain list', 1],
])('keeps the very items of %s that a refresh has left as they were', async (_, at) => {
  const names = [`Account${at}`, 'List'];
  const { app, idOf } = await openWithPlaylists(names);
  const { playlistSwitcher, films, series, liveTv } = app.services;
  await playlistSwitcher.switchPlaylist(idOf(names[at]!));
  await whenFresh(app);
  const held = listsOf(app);
  await Promise.all([
    films.refreshItemsInBackground(),
    series.refreshItemsInBackground(),
    liveTv.refreshItemsInBackground(),
  ]);
  for (const [kind, list] of listsOf(app).entries()) {
    // A new array proves that the refresh has really put its result in place. Without this, a
    // refresh that did nothing would pass the next check.
    expect(list).not.toBe(held[kind]);
    // Compares the objects themselves, place by place. A failure lists the items that were built
    // anew although nothing in them had changed.
    expect(list.filter((item, place) => item !== held[kind]![place])).toEqual([]);
  }
});

it('has the catalogue back when its playlist could not be deleted', async () => {
  const { app, idOf } = await openWithPlaylists(['Stays']);
  const { items } = shownBy(app);
  embedded.weather.on('/playlists/', { method: 'DELETE', status: 500 });
  expect(await app.services.playlistSwitcher.deletePlaylist(idOf('Stays'))).toMatchObject({ success: false });
  await vi.waitFor(() => expect(shownBy(app).items).toEqual(items));
});

it('holds 20,000 films on a small device, finds the others, and starts without them', async () => {
  // The ids run from 1 to 20,001, one row more than the small device holds of films. The same rows
  // serve as channels, which shows that the limit does not apply to them.
  const rows = Array.from({ length: 20_001 }, (_, i) => ({ stream_id: i + 1, name: `Title no${i}x` }));
  for (const action of ['get_vod_streams', 'get_live_streams'])
    embedded.weather.on(`action=${action}`, { body: JSON.stringify(rows) });
  const { app, idOf } = await openWithPlaylists(['Small'], { ramMb: 1024 });
  const { films, liveTv } = app.services;
  expect([films.items.length, liveTv.channels.length]).toEqual([20_000, 20_001]);
  await films.ensureSearchPool();
  // Row 20,001 is the one beyond the limit. It can be found by its id and in the search pool once
  // the pool has been filled, though `items` leaves it out.
  expect(films.byId(20_001)).not.toBeNull();
  expect(films.searchPool).toHaveLength(20_001);
  await whenStored(app, idOf('Small'));
  await app.platform.stop();

  const again = await open({ data: app.platform.data, ramMb: 1024 });
  await vi.waitFor(() => expect(again.services.liveTv.channels).toHaveLength(20_001));
  // That something does not appear cannot be waited for. The channels are there already, so this
  // second gives the films their chance to turn up wrongly.
  await pause(1000);
  expect(again.services.films.items).toHaveLength(0);
});

it('knows which version holds an episode under every profile, until the user leaves', async () => {
  const { episodeSeries, lifeCycles } = (await open()).services;
  episodeSeries.rememberEpisodeSeries('home', 7, 3);
  // A change of profile keeps the memory, a change of account ends it: episode 7 still leads to
  // series 3 after the first reset and to null after the second.
  await lifeCycles.resetForProfile();
  expect(episodeSeries.seriesOfEpisode('home', 7)).toBe(3);
  await lifeCycles.resetForAccount();
  expect(episodeSeries.seriesOfEpisode('home', 7)).toBeNull();
});

it('forgets what was under way when the user leaves', async () => {
  const { app } = await openWithPlaylists(['Away']);
  const lists = embedded.weather.hold('player_api.php');
  const { films, series, liveTv, auth, session } = app.services;
  const loads = [
    films.loadItems({ force: true }),
    series.loadItems({ force: true }),
    liveTv.loadChannels({ force: true }),
  ];
  // Signing out has to happen between the arrival of the requests and their answers. Earlier,
  // nothing would be under way; after the release, the lists might already be in place.
  await lists.arrived;
  await auth.signOut();
  lists.release();
  // The loads must settle without an error even though their user is gone. Their late answers may
  // fill neither the stores nor, as the last line checks, the folder.
  await Promise.all(loads);
  expect(session.hasSession()).toBe(false);
  expect(listsOf(app)).toEqual([[], [], []]);
  await vi.waitFor(async () => expect(await filesOf(app)).toEqual([]));
});

/** Returns the stream details of the first film. */
async function detailsOfFirstFilm({ services: { films } }: App) {
  const details = [];
  // Reads the generator to its end and keeps the order, so the tests see how many details came as
  // well as what they hold.
  for await (const detail of films.details(films.items[0]!.id)) details.push(detail);
  return details;
}
const BACKEND_DETAIL = '/player/vod/movie/';
const backendSays = (film: object) => ({ body: JSON.stringify({ success: true, data: { movie: film } }) });

it('tells of a film what its provider knows, then what the backend adds, and does without either', async () => {
  const { app } = await openWithPlaylists(['Details']);
  const { films } = app.services;
  const { id: streamId, tmdbId } = films.items[0]!;
  const [own, merged] = await detailsOfFirstFilm(app);
  expect(own).toMatchObject({ streamId, plot: expect.any(String), videoWidth: expect.any(Number) });
  expect(merged).toMatchObject({ streamId, xray: expect.any(Object), videoWidth: own!.videoWidth });

  // The rule matches only if the request carries the film's TMDB id, when it has one: film 12 with
  // id 7 gives "/player/vod/movie/12?tmdbId=7".
  const withTmdbId = `${BACKEND_DETAIL}${streamId}${tmdbId ? `?tmdbId=${tmdbId}` : ''}`;
  embedded.weather.on(withTmdbId, backendSays({ streamId, plot: 'At sea.' }));
  expect(await films.load(streamId)).toEqual({ ...own, plot: 'At sea.' });
  // Without an answer, the backend is asked again later.
  const isUnanswered = { ...own, isPartial: true };
  // Each row is an answer of the backend and what must follow the provider's own detail. An error,
  // a page and a film without `streamId` count as no answer and add a partial detail. A 404 is an
  // answer, so nothing follows.
  for (const [storm, ...more] of [
    [{ status: 500 }, isUnanswered],
    [{ body: '<html>' }, isUnanswered],
    [backendSays({ plot: 'Of no film.' }), isUnanswered],
    [{ status: 404 }],
  ] as const) {
    embedded.weather.on(BACKEND_DETAIL, storm);
    expect(await detailsOfFirstFilm(app)).toEqual([own, ...more]);
  }

  // `movie_data` is an empty array where an object is expected, and the detail still has its
  // `streamId`. The backend's 404 from the last round remains in force, so the plot can only be
  // the provider's.
  embedded.weather.on('get_vod_info', { body: '{"info":{"plot":"Ashore."},"movie_data":[]}' });
  expect(await films.load(streamId)).toMatchObject({ streamId, plot: 'Ashore.' });
  embedded.weather.on('get_vod_info', { body: '{}' });
  expect(await films.load(streamId)).toBeNull();
  // Now the provider has nothing and the backend alone answers. A single detail comes, and its
  // `videoWidth` is null because that value was the provider's.
  embedded.weather.on(BACKEND_DETAIL, backendSays({ streamId, plot: 'At sea.' }));
  expect(await detailsOfFirstFilm(app)).toMatchObject([{ plot: 'At sea.', videoWidth: null }]);
});

it('tells nothing more of a film once its playlist is left, and of a plain list what it holds', async () => {
  const { app, idOf } = await openWithPlaylists(['Server', 'List']);
  const { films, playlistSwitcher } = app.services;
  const { id: streamId } = films.items[0]!;
  // Held twice, once for `load` and once for `details`. Both begin under the old playlist and get
  // the backend's answer after the switch, when it must no longer be passed on.
  const answer = embedded.weather.hold(BACKEND_DETAIL, { times: 2, ...backendSays({ streamId }) });
  const latest = films.load(streamId);
  const stream = films.details(streamId);
  expect((await stream.next()).value).toMatchObject({ streamId });
  await playlistSwitcher.switchPlaylist(idOf('List'));
  answer.release();
  expect((await stream.next()).done).toBe(true);
  expect(await latest).toBeNull();

  await whenFresh(app);
  const film = films.items[0]!;
  expect(await detailsOfFirstFilm(app)).toMatchObject([
    { streamId: film.id, name: film.displayName ?? film.name, posterUrl: film.posterUrl, plot: null },
  ]);
});

it('tells the same facts of a film and a series, whatever kind of playlist lists them', async () => {
  const app = await open();
  const { auth, http, playlists, playlistSwitcher, films, series } = app.services;
  await auth.register(`kinds${Date.now()}@example.org`, 'correct horse');
  const url = embedded.settings.KORVELLO_DEMO_ADDRESS!;
  const username = embedded.settings.KORVELLO_DEMO_USER!;
  const password = embedded.settings.KORVELLO_DEMO_PASSWORD!;
  const sources = [
    // The first, because it lists only some of its titles at once.
    { type: 'MAC_PORTAL' as const, url: `${url}/c/`, macAddress: '00:1A:79:00:00:01' },
    { type: 'M3U' as const, url: `${url}/get.php?username=${username}&password=${password}&type=m3u_plus` },
    { type: 'XTREAM' as const, url, username, password },
  ];
  const read = [];
  let names: string[] = [];
  for (const source of sources) {
    const name = source.type;
    await http.post(pathTo('/playlists', { pre_validated: '1' }), { name, preValidated: true, ...source });
    await playlists.loadPlaylists({ force: true });
    await playlistSwitcher.switchPlaylist(playlists.playlists.find((each) => each.name === name)!.id, {
      force: true,
    });
    await whenFresh(app);
    // In the first round `names` is empty and the first item is taken; the later kinds look for
    // the same title. If one lacked it, the fallback would give another name, and the comparison
    // at the end would fail.
    const film = films.items.find((each) => each.name === names[0]) ?? films.items[0]!;
    const show = series.items.find((each) => each.name === names[1]) ?? series.items[0]!;
    names = [film.name, show.name];
    const facts = [];
    for (const load of [
      () => films.load(film.id, { withTmdb: true }),
      () => series.load(show.id, { withTmdb: true }),
    ]) {
      // On a busy machine, film data can answer too late for the first of them.
      const latest = await vi.waitFor(async () => {
        const detail = await load();
        expect(detail && isWholeDetail(detail)).toBe(true);
        return detail!;
      });
      const { plot, director, genre, tmdbId, trailerUrl, logoUrl, tmdbCast, xray } = latest;
      facts.push({ plot, director, genre, tmdbId, trailerUrl, logoUrl, tmdbCast, xray });
    }
    read.push({ names, facts });
  }
  const [portal, ...others] = read;
  // Makes sure that the portal has these facts at all. Otherwise three kinds that all knew nothing
  // would count as equal.
  for (const { plot, tmdbId, xray } of portal!.facts)
    expect([plot, tmdbId, xray]).toEqual([expect.any(String), expect.any(Number), expect.any(Object)]);
  expect(others).toEqual([portal, portal]);
});

it('shows the first films of a portal, and the others when their category is opened', async () => {
  const app = await open();
  const { auth, http, playlists, playlistSwitcher, films, liveTv } = app.services;
  await auth.register('portal@example.org', 'correct horse');
  const source = { url: `${embedded.settings.KORVELLO_DEMO_ADDRESS}/c/`, macAddress: '00:1A:79:00:00:01' };
  await http.post(pathTo('/playlists', { pre_validated: '1' }), {
    name: 'Box',
    type: 'MAC_PORTAL' as const,
    preValidated: true,
    ...source,
  });
  await playlists.loadPlaylists({ force: true });
  await playlistSwitcher.switchPlaylist(playlists.playlists[0]!.id, { force: true });
  await whenFresh(app);
  expect(liveTv.channels.length).toBeGreaterThan(10);
  const [first, last] = [films.visibleCategories()[0]!, films.visibleCategories().at(-1)!];
  expect(films.tiles(first.id).length).toBeGreaterThan(0);
  expect(films.tiles(last.id)).toEqual([]);

  expect(await films.loadCategoryPage(last.id)).toBeGreaterThan(0);
  expect(films.tiles(last.id).length).toBeGreaterThan(0);

  // A category that is opened while the first ones are fetched anew keeps its films.
  const other = films.visibleCategories().find(({ id }) => films.tiles(id).length === 0)!;
  // The "&" ends the id, so that holding category 1 does not also hold category 12. `other` is
  // opened while this answer is outstanding, and the refresh must then add to the films instead of
  // replacing them.
  const answer = embedded.weather.hold(`category=${first.id}&`);
  const refreshing = films.refreshItemsInBackground();
  await answer.arrived;
  await films.loadCategoryPage(other.id);
  answer.release();
  await refreshing;
  expect(films.tiles(other.id).length).toBeGreaterThan(0);
});

it('yields a series from whoever answers first, asks a failing provider twice, and adds the cast', async () => {
  const { app } = await openWithPlaylists(['Series']);
  const { series } = app.services;
  // The series needs a TMDB id, because the cast that is asked for below comes from TMDB.
  const { id: seriesId } = series.items.find(({ tmdbId }) => tmdbId)!;
  const detailsOf = async (withTmdb = false) => {
    const details = [];
    for await (const detail of series.details(seriesId, { withTmdb })) details.push(detail);
    return details;
  };
  const backend = `/player/series/${seriesId}`;
  embedded.weather.on(backend, {
    body: JSON.stringify({ success: true, data: { series: { plot: 'At sea.' } } }),
  });
  const [own, merged] = await detailsOf();
  expect(own!.episodesBySeason.size).toBeGreaterThan(0);
  expect(merged).toEqual({ ...own, plot: 'At sea.' });

  embedded.weather.on(backend, { status: 500 });
  // The empty answer is given once, so the second question reaches the real provider. The detail
  // equals `own` except for `isPartial`, which the backend's error causes.
  embedded.weather.on('get_series_info', { body: '{}', times: 1 });
  expect(await detailsOf()).toEqual([{ ...own, isPartial: true }]);
  // A busy machine may answer only the second question for the cast in time.
  await vi.waitFor(async () => expect((await detailsOf(true)).at(-1)!.tmdbCast).not.toHaveLength(0));

  embedded.weather.clear();
  embedded.weather.on('get_series_info', { silent: true });
  const episodes = { 1: [{ id: '7' }] };
  embedded.weather.on(backend, { body: JSON.stringify({ success: true, data: { series: { episodes } } }) });
  const stream = series.details(seriesId);
  expect((await stream.next()).value).toHaveProperty('episodesBySeason.size', 1);
  // Ends the generator early. The provider stays silent here, so reading on would wait for an
  // answer that does not come.
  await stream.return();
});

it("builds both hubs from the backend's platforms and TMDB's trending titles", async () => {
  const { app } = await openWithPlaylists(['Hubs']);
  const { hubs, films, series } = app.services;
  await Promise.all([films.tmdbLists.loadTrending(), series.tmdbLists.loadTrending()]);
  for (const kind of ['movie', 'series'] as const)
    await vi.waitFor(async () => {
      await hubs.ensureKindIndexed(kind);
      const { rows, hero, genreNames } = hubs.hubOf(kind);
      expect(rows.map(({ id }) => id)).toEqual(expect.arrayContaining(['top10', 'platforms']));
      expect([hero[0]!.rank, genreNames.size]).toEqual([
        expect.any(Number),
        expect.toSatisfy((size) => size > 0),
      ]);
    });
});
