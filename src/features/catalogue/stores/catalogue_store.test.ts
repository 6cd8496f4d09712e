import { expect, it, onTestFinished, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { CacheManager } from '#core/storage/cache_manager.ts';
import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { Playlist } from '#features/playlists';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { CatalogueItems, Category, Film } from '#provider/catalogue/records.ts';
import { storedForms } from '#provider/catalogue/stored_forms.ts';
import { createProviderWork } from '#provider/provider_work.ts';
import type { HiddenCategoriesService } from '../hidden/hidden_categories_service.ts';
import { HiddenCategoriesStore } from '../hidden/hidden_categories_store.ts';
import { CatalogueLoadGate } from '../services/catalogue_load_gate.ts';
import { type CatalogueSource, CatalogueSources, UNCHANGED } from '../services/catalogue_source.ts';
import { CategoryPager } from '../services/category_pager.ts';
import type { CatalogueParts } from './catalogue_store.ts';
import { FilmStore } from './film_store.ts';

const films = (...names: string[]) =>
  groupRows(
    'movie',
    names.map((name, i) => ({ stream_id: i + 1, name, category_id: '1' })),
  );

/** The playlist in use, as the test chooses it. */
class Playlists extends ChangeNotifier {
  isLoading = false;
  activePlaylist: Playlist | null = null;

  choose(id: string | null) {
    this.activePlaylist = id === null ? null : ({ id } as Playlist);
    this.notifyListeners();
  }
}

/** Responds to each request when the test says so. */
class SlowSource {
  readonly asked: {
    answer(items: readonly Film[], stagedFile?: string | null, isCompared?: boolean): void;
    fail(error: unknown): void;
  }[] = [];
  categories: readonly Category[] | null = [{ id: '1', name: 'Drama' }];

  fetchItems() {
    return new Promise((resolve, fail) => {
      this.asked.push({
        answer: (items, stagedFile = null, isCompared = false) => resolve({ items, stagedFile, isCompared }),
        fail,
      });
    });
  }
  async fetchCategories(): Promise<readonly Category[] | null> {
    return this.categories;
  }
}

/**
 * A catalogue of films on the real stores. With `data` of an earlier one, it is the
 * same device after a restart.
 */
async function openCatalogue(
  data?: string,
  { itemLimit = null as number | null, withCategories = false } = {},
) {
  const platform = await createTestPlatform(data === undefined ? {} : { data });
  const { files } = platform;
  const folder = new CatalogueFolder(files);
  const cacheManager = new CacheManager({ platform, catalogueFolder: folder, backendOrigin: 'test' });
  await cacheManager.initialize();
  const playlists = new Playlists();
  const source = new SlowSource();
  const given = source as unknown as CatalogueSource;
  const work = createProviderWork(platform);
  const parts: CatalogueParts = {
    playlists,
    cacheManager,
    folder,
    hiddenCategories: new HiddenCategoriesStore({
      preferences: platform.preferences,
      currentProfileId: () => null,
      isPlaylistKnown: () => true,
      service: {} as HiddenCategoriesService,
    }),
    sources: withCategories ? new CatalogueSources({ client: null }, [given], { viewerAsks() {} }) : given,
    gate: new CatalogueLoadGate(false),
    disk: new CatalogueDiskCache<CatalogueItems>({
      files,
      folder,
      cacheManager,
      work,
      forms: storedForms,
    }),
    itemLimit,
    work,
    uiLanguage: () => 'fr',
  };
  const pager = new CategoryPager<Film>(async () => null);
  const store = new FilmStore({
    ...parts,
    pager,
    activeProvider: { client: null },
    detailSources: {} as never,
    tmdb: {} as never,
    identities: { revision: 0, of: () => [], find: () => null },
    hasFilmData: () => true,
  });
  const close = async () => {
    store.dispose();
    await platform.stop();
  };
  onTestFinished(close);
  const stored = (playlistId: string) =>
    vi.waitFor(async () =>
      expect(await folder.catalogueCacheFileAge(`cache_player_vod_movies_${playlistId}`)).not.toBeNull(),
    );
  return { stored, platform, playlists, source, parts, provider: store, data: platform.data, close };
}
const names = ({ items: movies }: FilmStore) => movies.map(({ name }) => name);

it('shows what is stored before the provider answers, and asks for it only after ten minutes', async () => {
  const first = await openCatalogue();
  first.playlists.choose('a');
  const load = first.provider.loadItems({ mode: 'swr' });
  await vi.waitFor(() => expect(first.source.asked).toHaveLength(1));
  first.source.asked[0]!.answer(films('Arena'));
  await load;
  await first.stored('a');
  await first.close();

  const soon = await openCatalogue(first.data);
  soon.playlists.choose('a');
  await soon.provider.loadItems({ mode: 'swr' });
  expect(names(soon.provider)).toEqual(['Arena']);
  expect(soon.provider.isLoaded).toBe(true);
  expect(soon.source.asked).toHaveLength(0);
  await soon.close();

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 600_000 });
  const { playlists, provider: store, source } = await openCatalogue(first.data);
  playlists.choose('a');
  await store.loadItems({ mode: 'swr' });
  expect(names(store)).toEqual(['Arena']);
  expect(store).toMatchObject({ isLoading: false, isLoaded: false });
  await vi.waitFor(() => expect(source.asked).toHaveLength(1));
  const shown = new Set(['Arena']);
  store.subscribe(() => shown.add(store.isLoading ? 'loading' : names(store).join()));
  source.asked[0]!.answer(films('Arena', 'Bridge'));
  await vi.waitFor(() => expect(store.isLoaded).toBe(true));
  // In one step, with no empty list and no waiting sign in between.
  expect([...shown]).toEqual(['Arena', 'Arena,Bridge']);
});

it('shows and stores a list with its categories, and keeps both while the provider refuses new ones', async () => {
  const open = async (data?: string, itemLimit: number | null = null) => {
    const catalogue = await openCatalogue(data, { itemLimit, withCategories: true });
    const { source, provider: store, playlists } = catalogue;
    const seen = new Set<string>();
    store.subscribe(() => {
      if (store.items.length > 0)
        seen.add(`${store.categories.map(({ name }) => name)}: ${names(store).length}`);
    });
    playlists.choose('a');
    const load = async (...sent: string[]) => {
      const count = source.asked.length + 1;
      const loading = store.loadItems({ force: true });
      const isAsked = source.categories !== null || store.categories.length === 0;
      if (isAsked) await vi.waitFor(() => expect(source.asked).toHaveLength(count));
      source.asked[count - 1]?.answer(films(...sent));
      await loading;
    };
    return { ...catalogue, seen, load };
  };
  const { source, provider: store, seen, load, stored, data, close } = await open();
  source.categories = null;
  await load('Arena');
  expect(store.categoriesError).toBeNull();
  source.categories = [{ id: '1', name: 'Drama' }];
  await load('Arena');
  source.categories = null;
  await load();
  expect([source.asked.length, store.error]).toEqual([2, null]);
  source.categories = [{ id: '1', name: 'Comedy' }];
  await load('Arena', 'Bridge');
  expect([...seen]).toEqual([': 1', 'Drama: 1', 'Comedy: 2']);
  await stored('a');
  await close();

  const later = await open(data, 1);
  await later.provider.showStoredItems();
  expect([...later.seen]).toEqual(['Comedy: 1']);
});

it('loads a list at once that somebody waits for, although its refresh comes after those of others', async () => {
  const { playlists, provider: store, source, parts } = await openCatalogue();
  playlists.choose('a');
  let finish = () => {};
  const channels = () => new Promise<void>((resolve) => (finish = resolve));
  const others = parts.gate.runCatalogueLoadGate(channels, 'channel', { isBackground: true });
  const refresh = store.refreshItemsInBackground();
  const waits = [store.waitForFreshItems(), store.waitForFreshItems()];
  await vi.waitFor(() => expect(source.asked).toHaveLength(1));
  source.asked[0]!.answer(films('Arena'));
  await Promise.all(waits);
  expect(names(store)).toEqual(['Arena']);
  finish();
  await Promise.all([others, refresh]);
  expect(source.asked).toHaveLength(1);
});

it('lets everybody wait for the load that is running, and says how it went until one succeeds', async () => {
  const { playlists, provider: store, source } = await openCatalogue();
  expect(store.knowledge).toBe('failed');
  playlists.choose('a');
  const ended: string[] = [];
  const load = (name: string, options = {}) =>
    store.loadItems(options).then(() => void ended.push(`${name} ${store.knowledge}`));
  const loads = [load('first'), load('second'), load('third', { mode: 'swr' })];
  await vi.waitFor(() => expect(source.asked).toHaveLength(1));
  expect([store.knowledge, ended]).toEqual(['loading', []]);
  source.asked[0]!.fail(new Failure('unavailable'));
  await Promise.all(loads);
  expect(ended.sort()).toEqual(['first failed', 'second failed', 'third failed']);

  // One that the viewer has asked for can bring the list before one that hangs.
  const [hanging, waiting] = [load('hanging'), load('waiting')];
  await vi.waitFor(() => expect(source.asked).toHaveLength(2));
  const forced = load('forced', { force: true });
  await vi.waitFor(() => expect(source.asked).toHaveLength(3));
  expect(store.knowledge).toBe('failed');
  source.asked[2]!.answer(films('Arena'));
  await Promise.all([waiting, forced]);
  // Nobody waits for the refresh of a list that is shown.
  const refresh = load('refresh', { force: true });
  await load('shown');
  expect(ended.slice(3).sort()).toEqual(['forced whole', 'shown whole', 'waiting whole']);
  source.asked[1]!.fail(new Failure('unavailable'));
  source.asked[3]!.answer(films('Arena'));
  await Promise.all([hanging, refresh]);
  expect(store.knowledge).toBe('whole');
});

it('keeps what it holds when the answer is empty or fails', async () => {
  const { playlists, provider: store, source } = await openCatalogue();
  playlists.choose('a');
  void store.loadItems();
  await vi.waitFor(() => expect(source.asked).toHaveLength(1));
  source.asked[0]!.answer(films('Arena'));
  await vi.waitFor(() => expect(store.isLoading).toBe(false));
  const held = store.items;

  const empty = store.loadItems({ force: true });
  source.asked[1]!.answer([]);
  await empty;
  expect(store.error).toBe('empty list');
  const failed = store.loadItems({ force: true });
  source.asked[2]!.fail(new Failure('unavailable', 'status 500'));
  await failed;
  expect(store.items).toBe(held);
  expect(store).toMatchObject({ isLoading: false, error: 'status 500' });

  // An M3U playlist that has channels, but no films any more.
  const emptied = store.loadItems({ force: true });
  source.asked[3]!.answer([], null, true);
  await emptied;
  expect(store).toMatchObject({ items: [], hasNone: true, error: null });
});

it('leaves nothing of a playlist that was switched away from', async () => {
  const { playlists, provider: store, source, platform, stored } = await openCatalogue();
  const loads = [];
  for (let time = 0; time < 10; time++) {
    playlists.choose(`playlist-${time}`);
    loads.push(store.loadItems({ mode: 'swr' }));
    await vi.waitFor(() => expect(source.asked).toHaveLength(time + 1));
  }
  source.asked[9]!.answer(films('New'));
  for (const request of source.asked.slice(0, 9)) request.answer(films('Old'));
  await Promise.all(loads);
  expect(names(store)).toEqual(['New']);
  await stored('playlist-9');
  expect(await platform.files.list('cache/catalog_cache')).toHaveLength(1);
});

it('stores no list under the playlist that the viewer has just left', async () => {
  const { playlists, provider: store, source, parts } = await openCatalogue();
  const write = vi.spyOn(parts.disk, 'writeList');
  const show = async (playlistId: string, name: string) => {
    playlists.choose(playlistId);
    const load = store.loadItems({ force: true });
    await vi.waitFor(() => expect(source.asked).not.toHaveLength(0));
    source.asked.pop()!.answer(films(name));
    await load;
  };
  await show('a', 'Arena');
  vi.spyOn(source, 'fetchItems').mockResolvedValueOnce(UNCHANGED);
  // The file has gone, and the host takes its time to say so.
  vi.spyOn(parts.folder, 'renewList').mockImplementation(async () => {
    await show('b', 'Harbour');
    return false;
  });
  await store.loadItems({ force: true });
  expect(write.mock.calls.map(([key, [film]]) => [key, (film as Film).name])).toEqual([
    ['cache_player_vod_movies_a', 'Arena'],
    ['cache_player_vod_movies_b', 'Harbour'],
  ]);
});

it('does not keep the rest of a file that was being written when the cache was cleared', async () => {
  const { playlists, provider: store, source, parts, platform } = await openCatalogue();
  playlists.choose('a');
  const load = store.loadItems({ force: true });
  await parts.folder.deleteCatalogueFilesByPrefix('');
  const staged = parts.folder.stagingPath('cache_player_vod_movies_a');
  await platform.files.write(staged, new TextEncoder().encode('"name":"Arena"}]'));
  source.asked[0]!.answer(films('Arena'), staged);
  await load;
  expect(names(store)).toEqual(['Arena']);
  await vi.waitFor(async () => expect(await platform.files.list('cache/catalog_cache')).toEqual([]));
});

it('keeps the list that was requested last when an earlier request answers after it', async () => {
  const { playlists, provider: store, source } = await openCatalogue();
  playlists.choose('a');
  const earlier = store.loadItems();
  await vi.waitFor(() => expect(source.asked).toHaveLength(1));
  const later = store.loadItems({ force: true });
  await vi.waitFor(() => expect(source.asked).toHaveLength(2));
  source.asked[1]!.answer(films('New'));
  await later;
  source.asked[0]!.answer(films('Old'));
  await earlier;
  expect(names(store)).toEqual(['New']);
});
