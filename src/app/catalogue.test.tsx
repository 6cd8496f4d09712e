import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { type Services, startServices } from '../../local-services/index.ts';
import { MemoryStore } from '../../local-services/store.ts';
import { renderApp } from './testing/render_app.tsx';

let embedded: Services;
beforeAll(async () => {
  embedded = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
});
afterAll(() => embedded.close());
afterEach(() => embedded.weather.clear());

type App = Awaited<ReturnType<typeof renderApp>>;
const FOLDER = 'cache/catalog_cache';
const open = (data?: string) =>
  renderApp('', { launch: { settings: embedded.settings }, ...(data !== undefined && { data }) });

/** A user with so many playlists of the embedded provider, of which the first is active. */
async function openWithPlaylists(names: string[]) {
  const app = await open();
  const { auth, http, playlists, catalogueStart, playlistSwitcher } = app.services;
  await auth.register(`${names.join('.')}@example.org`, 'correct horse');
  const { KORVELLO_DEMO_ADDRESS: address, KORVELLO_DEMO_USER: username } = embedded.settings;
  const password = embedded.settings.KORVELLO_DEMO_PASSWORD;
  const list = `${address}/get.php?username=${username}&password=${password}&type=m3u_plus`;
  for (const [at, name] of names.entries()) {
    // Every second one is read by the device itself.
    const source = at % 2 ? { type: 'M3U', url: list } : { type: 'XTREAM', url: address, username, password };
    await http.postAuthorized('/playlists?pre_validated=1', { name, ...source, preValidated: true });
  }
  await playlists.loadPlaylists({ force: true });
  const idOf = (name: string) => playlists.playlists.find((playlist) => playlist.name === name)!.id;
  await playlistSwitcher.switchPlaylist(idOf(names[0]!));
  await catalogueStart.loadCatalogue();
  await whenFresh(app);
  return { app, idOf };
}

const listsOf = ({ services: { films, series, liveTv } }: App) => [
  films.movies,
  series.series,
  liveTv.channels,
];
const providersOf = ({ services: { films, series, liveTv } }: App) => [films, series, liveTv];
const whenFresh = (app: App) =>
  vi.waitFor(
    () => expect(providersOf(app).map(({ isLoaded }) => isLoaded)).toEqual([true, true, true]),
    20_000,
  );
const filesOf = async ({ platform }: App) =>
  (await platform.files.list(FOLDER)).map(({ path }) => path.slice(FOLDER.length + 1)).sort();
const whenStored = (app: App, playlistId: string) =>
  vi.waitFor(async () => {
    const files = await filesOf(app);
    expect(files.filter((name) => name.endsWith(`${playlistId}.json`))).toHaveLength(3);
    return files;
  }, 20_000);

it('stands before a silent provider answers, and stays when it answers rubbish', async () => {
  const { app, idOf } = await openWithPlaylists(['Home']);
  await whenStored(app, idOf('Home'));
  const counts = listsOf(app).map(({ length }) => length);
  expect(Math.min(...counts)).toBeGreaterThan(10);
  const { data } = app.platform;
  await app.services.cacheManager.allCacheKeys();
  await app.platform.stop();

  embedded.weather.on('player_api.php', { silent: true });
  embedded.weather.on('/player/', { silent: true });
  const again = await open(data);
  await vi.waitFor(() => expect(listsOf(again).map(({ length }) => length)).toEqual(counts), 20_000);
  expect(providersOf(again).every(({ isLoading, isLoaded }) => !isLoading && !isLoaded)).toBe(true);

  const { films, liveTv, series, playlists } = again.services;
  embedded.weather.clear();
  await playlists.loadPlaylists({ force: true });
  const held = listsOf(again);
  for (const storm of [{ body: '[]' }, { cutAfterBytes: 2000 }, { body: '<html>Welcome' }]) {
    embedded.weather.clear();
    embedded.weather.on('player_api.php', storm);
    await Promise.all([
      films.loadMovies({ force: true }),
      series.loadSeries({ force: true }),
      liveTv.loadChannels({ force: true }),
    ]);
    expect(listsOf(again).map((list, i) => list === held[i])).toEqual([true, true, true]);
  }
}, 60_000);

/** Titles and channels in categories that their playlist doesn't have: the two kinds of playlists number them apart. */
const strangersIn = (app: App) =>
  providersOf(app).flatMap(({ items, categories }) => {
    const known = new Set(categories.flatMap(({ id }) => id.split(',')));
    return [...items].filter(({ categoryId }) => categoryId !== null && !known.has(categoryId));
  });

it('keeps nothing of the playlists that were switched through', async () => {
  const names = ['One', 'Two'];
  const { app, idOf } = await openWithPlaylists(names);
  const { playlistSwitcher, liveTv, films, series, cacheManager } = app.services;
  embedded.weather.on('player_api.php', { lateMs: 100 });
  const switches = Array.from({ length: 10 }, async (_, time) => {
    await new Promise((resolve) => setTimeout(resolve, time * 30));
    return playlistSwitcher.switchPlaylist(idOf(names[(time + 1) % 2]!));
  });
  await Promise.all(switches);
  const active = app.services.playlists.activePlaylist!.id;
  await whenFresh(app);
  expect(new Set([liveTv, films, series].map(({ activePlaylistId }) => activePlaylistId))).toEqual(
    new Set([active]),
  );
  await whenStored(app, active);
  expect(strangersIn(app)).toEqual([]);
  await cacheManager.purgeInactivePlaylistCatalogs(active);
  expect((await filesOf(app)).filter((name) => name.endsWith('.tmp'))).toEqual([]);

  // What is stored of the other one is its own, too.
  const other = names.map(idOf).find((id) => id !== active)!;
  await playlistSwitcher.switchPlaylist(other);
  await whenFresh(app);
  expect(strangersIn(app)).toEqual([]);
}, 60_000);

it('forgets what was under way when the user leaves', async () => {
  const { app } = await openWithPlaylists(['Away']);
  embedded.weather.on('player_api.php', { lateMs: 300 });
  const { films, series, liveTv, auth, session } = app.services;
  const loads = [
    films.loadMovies({ force: true }),
    series.loadSeries({ force: true }),
    liveTv.loadChannels({ force: true }),
  ];
  await new Promise((resolve) => setTimeout(resolve, 50));
  await auth.signOut();
  await Promise.all(loads);
  expect(session.hasSession()).toBe(false);
  expect(listsOf(app)).toEqual([[], [], []]);
  await vi.waitFor(async () => expect(await filesOf(app)).toEqual([]), 10_000);
}, 60_000);

it('shows the first films of a portal, and the others when their category is opened', async () => {
  const app = await open();
  const { auth, http, playlists, playlistSwitcher, films, liveTv } = app.services;
  await auth.register('portal@example.org', 'correct horse');
  const source = { url: `${embedded.settings.KORVELLO_DEMO_ADDRESS}/c/`, macAddress: '00:1A:79:00:00:01' };
  await http.postAuthorized('/playlists?pre_validated=1', {
    ...{ name: 'Box', type: 'MAC_PORTAL', preValidated: true },
    ...source,
  });
  await playlists.loadPlaylists({ force: true });
  await playlistSwitcher.switchPlaylist(playlists.playlists[0]!.id, { force: true });
  await whenFresh(app);
  expect(liveTv.channels.length).toBeGreaterThan(10);
  const [first, last] = [films.visibleMovieCategories()[0]!, films.visibleMovieCategories().at(-1)!];
  expect(films.moviesInCategories(first.id, null).length).toBeGreaterThan(0);
  expect(films.moviesInCategories(last.id)).toEqual([]);

  expect(await films.loadMovieCategoryPage(last.id)).toBeGreaterThan(0);
  expect(films.moviesInCategories(last.id).length).toBeGreaterThan(0);
}, 60_000);
