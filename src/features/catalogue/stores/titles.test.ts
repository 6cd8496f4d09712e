import { expect, it, onTestFinished, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { Failure } from '#platform/contract.ts';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import { CategoryPager, type FetchPage } from '../services/category_pager.ts';
import { createParts, filmsOf, openFilms, seriesOf, tmdbItem } from '../testing/title_stores.ts';
import { type FilmParts, FilmStore } from './film_store.ts';
import { SeriesStore } from './series_store.ts';

const ids = (films: readonly { streamId: number }[]) => films.map(({ streamId }) => streamId);

it('finds a film by any of its ids, and by the version that the viewer understands', async () => {
  const { films, language } = await openFilms(
    { name: 'EN - The Arena (1998)', tmdb: 5 },
    { name: 'FR - Arena (1998)', tmdb: 5, category_id: 2 },
    { name: 'Bridge HD' },
    { name: 'Bridge 4K' },
  );
  expect(films.byId(3)).toBe(films.byId(4));
  expect(films.match({ tmdbId: 5 })?.entry.streamId).toBe(2);
  expect(films.lookups.byTitleKey('arena')[0]?.streamId).toBe(2);

  language.code = 'en';
  films.match({ tmdbId: 5 });
  await films.titlesIndexed();
  expect(films.match({ tmdbId: 5 })?.entry.streamId).toBe(1);
});

it('finds the version that the viewer understands also before the list is indexed', async () => {
  const { parts } = createParts<'movie'>(
    filmsOf({ name: 'AR: الساحة', tmdb: 5 }, { name: 'FR - Arena', tmdb: 5 }),
  );
  const films = new FilmStore(parts);
  const found: (number | undefined)[] = [];
  films.subscribe(() => films.items.length > 0 && found.push(films.match({ tmdbId: 5 })?.entry.streamId));
  await films.loadItems();
  await films.titlesIndexed();
  expect(new Set(found)).toEqual(new Set([2]));
});

it('knows what the playlist calls a title in the language of the viewer', async () => {
  const { films } = await openFilms(
    { name: 'EN - The River (2004)', tmdb: 5 },
    { name: 'FR - La Rivière (2004)', tmdb: 5 },
    { name: 'FR - Le Fleuve (1951)', tmdb: 5 },
    { name: 'ES - El puente', tmdb: 6 },
    { name: 'The Bridge', tmdb: 6 },
  );
  const called = (tmdbId: number, listedName: string, year: number | null = null) =>
    films.translationOf({ tmdbId, listedName, year });
  expect(called(5, 'The River', 2004)).toBe('La Rivière');
  expect([called(5, 'La Rivière', 2004), called(5, 'The River', 1990), called(6, 'El puente')]).toEqual([
    null,
    null,
    null,
  ]);
});

it('leaves hidden categories out of every view, and hands out the same lists until something changes', async () => {
  const { films, hidden } = await openFilms(
    { name: 'Arena 4K', category_id: 1, added: '1700000002', rating: 4 },
    { name: 'Bridge UHD', category_id: 2, added: '1700000003', rating: 4 },
    { name: 'قناة 4K', category_id: 1, added: '1700000009', rating: 5 },
  );
  expect(films.visibleItems()).toBe(films.items);
  expect(ids(films.recentItems())).toEqual([2, 1]);
  expect(films.recentItems()).toBe(films.recentItems());
  expect(films.countInCategory('1,2')).toBe(3);

  hidden.hide('2');
  expect(ids(films.visibleItems())).toEqual([1, 3]);
  for (const row of [films.recentItems(), films.filmsIn4K(), films.hiddenGems()])
    expect(ids(row)).toEqual([1]);
  expect(films.countInCategory('1,2')).toBe(2);
});

it('keeps titles in other letters out of the rows also when a refresh brings them', async () => {
  const { films, parts } = await openFilms({ name: 'Arena', added: '1700000002' });
  const items = filmsOf({ name: 'Arena', added: '1700000002' }, { name: 'قناة', added: '1700000009' });
  vi.spyOn(parts.sources, 'fetchItems').mockResolvedValue({ items, stagedFile: null });
  // As a screen does: it asks as soon as the list is there.
  films.subscribe(() => films.recentItems());
  await films.refreshItemsInBackground();
  await films.titlesIndexed();
  expect([films.items.length, ids(films.recentItems())]).toEqual([2, [1]]);
});

it('counts a composite category without a limit', async () => {
  const rows = Array.from({ length: 30 }, (_, i) => ({ name: `Film number ${i}`, category_id: 1 + (i % 2) }));
  const { films } = await openFilms(...rows);
  expect(films.countInCategory('1,2')).toBe(30);
  expect(films.itemsInCategories('1,2')).toHaveLength(20);
  expect(films.relatedItems(films.items[0]!)).toHaveLength(14);
});

it('knows series with long episodes by whole numbers only', async () => {
  const { parts } = createParts<'series'>(
    seriesOf(
      { name: 'Arena', episode_run_time: '52' },
      { name: 'Bridge', episode_run_time: '52 min' },
      { name: 'Canal', episode_run_time: '20' },
    ),
  );
  const series = new SeriesStore(parts);
  await series.loadItems();
  expect(series.longEpisodeSeries().map(({ name }) => name)).toEqual(['Arena']);
});

it('finds what a small device does not hold in a pool that is fetched once', async () => {
  const { parts, fetchSearchPool } = createParts<'movie'>(filmsOf({ name: 'Arena' }), { itemLimit: 20_000 });
  const films = new FilmStore(parts);
  await Promise.all([films.ensureSearchPool(), films.ensureSearchPool()]);
  expect(fetchSearchPool).toHaveBeenCalledTimes(1);
  expect(films.byId(1)?.name).toBe('Arena');
  expect(films.items).toEqual([]);
});

it('lets a provider with pages search for the first and the last of several names in a row', async () => {
  const asked: string[] = [];
  const findTitles = async (_kind: string, name: string) => {
    asked.push(name);
    return filmsOf({ name, stream_id: name.length });
  };
  const sources = { findTitles } as unknown as FilmParts['sources'];
  const { parts } = createParts<'movie'>([], { fetchPage: async () => null, sources });
  const films = new FilmStore(parts);
  await Promise.all(['Ar', 'Are', 'Aren', 'Arena'].map((name) => films.searchProvider(name)));
  expect(asked).toEqual(['Ar', 'Arena']);
  const found = films.items;
  expect(found.map(({ name }) => name)).toEqual(['Ar', 'Arena']);
  await films.searchProvider('Arena');
  expect(films.items).toBe(found);
});

it('fetches the pages of an opened category, and drops them when the playlist has changed', async () => {
  const answers: (() => void)[] = [];
  const fetchPage: FetchPage<CatalogueItems['movie']> = (id, page) =>
    new Promise((resolve) => {
      const [film] = groupRows('movie', [
        { stream_id: Number(id) * 10 + page, name: `${id}/${page}`, category_id: id },
      ]);
      answers.push(() => resolve({ items: [film!], nextPage: page < 2 ? page + 1 : null }));
    });
  const { parts } = createParts<'movie'>([], { fetchPage });
  const films = new FilmStore(parts);
  const answerAll = () => {
    for (const answer of answers.splice(0)) answer();
  };
  const first = [films.loadCategoryPage('1,2'), films.loadCategoryPage('1')];
  expect([answers.length, films.isCategoryLoading('2')]).toEqual([2, true]);
  answerAll();
  expect(await Promise.all(first)).toEqual([2, null]);
  const more = films.loadCategoryPage('1', { loadMore: true });
  answerAll();
  await more;
  expect(ids(films.items)).toEqual([11, 21, 12]);
  expect([films.hasMorePages('1'), films.hasMorePages('2')]).toEqual([false, true]);

  const late = films.loadCategoryPage('2', { loadMore: true });
  films.reset();
  answerAll();
  expect([await late, films.items, films.hasMorePages('1')]).toEqual([null, [], true]);
});

it('holds so many titles of opened categories as the device can, and stores them once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const fetchPage = vi.fn<FetchPage<CatalogueItems['movie']>>(async (id) => ({
    items: groupRows(
      'movie',
      Array.from({ length: 300 }, (_, at) => ({
        stream_id: Number(id) * 1000 + at,
        name: `Film ${id} ${at}`,
        category_id: id,
      })),
    ),
    nextPage: 2,
  }));
  const writeList = vi.fn();
  const { parts } = createParts<'movie'>([], {
    fetchPage,
    itemLimit: 100,
    playlists: Object.assign(new ChangeNotifier(), { activePlaylist: { id: 'home' }, isLoading: false }),
    disk: { writeList },
  } as object);
  const films = new FilmStore(parts);
  await films.loadCategoryPage('1');
  await films.loadCategoryPage('2');
  expect([films.items.length, films.byId(1000), films.byId(2299)?.categoryId]).toEqual([400, null, '2']);
  await films.loadCategoryPage('1');
  expect(fetchPage.mock.calls).toEqual([
    ['1', 1],
    ['2', 1],
    ['1', 1],
  ]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(writeList).toHaveBeenCalledTimes(1);
  films.dispose();
});

it.each([
  ['fails', () => Promise.reject(new Error('gone'))],
  ['is not answered', async () => null],
])('waits longer after each page that %s, unless the viewer retries', async (_, answer) => {
  let now = 0;
  const fetchPage = vi.fn<FetchPage<never>>(answer);
  const pager = new CategoryPager(fetchPage, () => now);
  const load = (request = {}) =>
    pager.loadCategoryPages('1', () => {}, { loadMore: true, ...request }).catch(() => {});
  const asked: number[] = [];
  for (; now < 20_000; now += 1000) {
    const calls = fetchPage.mock.calls.length;
    await load();
    if (fetchPage.mock.calls.length > calls) asked.push(now);
  }
  expect(asked).toEqual([0, 2000, 6000, 14_000]);
  await load({ isRetry: true });
  expect(fetchPage).toHaveBeenCalledTimes(5);
});

it('builds the TMDB rows from visible titles, and tops up a short top-rated row', async () => {
  const { films, hidden, tmdb } = await openFilms(
    { name: 'Arena', tmdb: 5, category_id: 1 },
    { name: 'Bridge', category_id: 2 },
    { name: 'Canal', tmdb: 8, rating: 9 },
  );
  tmdb.fetchTrending.mockResolvedValue([tmdbItem(6, 'The Bridge'), tmdbItem(7, 'Canal'), tmdbItem(5)]);
  tmdb.fetchTopRated.mockResolvedValue([tmdbItem(5)]);
  await Promise.all([films.loadTrending(), films.loadTopRated()]);
  expect(films.trendingRow).toMatchObject([
    { streamId: 2, tmdbId: 6, backdropUrl: 'w1280/6.jpg' },
    { streamId: 1 },
  ]);
  expect(ids(films.topRatedRow)).toEqual([1, 3]);

  tmdb.fetchTrending.mockResolvedValue([]);
  await films.loadTrending();
  hidden.hide('1');
  expect([films.trendingRow, films.topRatedRow].map(ids)).toEqual([[2], [3]]);
});

it('finds titles of the TMDB rows under their names in the languages of the playlist', async () => {
  const { films, tmdb } = await openFilms(
    { name: 'BR - O Poderoso Chefão' },
    { name: 'BR - A Ponte' },
    { name: 'EN - Canal', tmdb: 8 },
  );
  let sendNames = () => {};
  const namesSent = new Promise<void>((resolve) => {
    sendNames = resolve;
  });
  const fetchList = async (_: string, language?: string) => {
    if (language) await namesSent;
    const title = language === 'pt-BR' ? 'O Poderoso Chefão' : 'Le Parrain';
    return [{ ...tmdbItem(238, title), year: 1972 }, tmdbItem(8, 'Canal')];
  };
  tmdb.fetchTrending.mockImplementation(fetchList);
  tmdb.fetchTopRated.mockImplementation(fetchList);
  const rows = () => [films.trendingRow, films.topRatedMatched].map((row) => ids(row).sort());
  await Promise.all([films.loadTrending(), films.loadTopRated()]);
  expect(rows()).toEqual([[3], [3]]);
  sendNames();
  await vi.waitFor(() => expect(rows()).toEqual(Array(2).fill([1, 3])));
});

it('tries again only the TMDB list that failed to load', async () => {
  const { films, tmdb } = await openFilms({ name: 'Arena', tmdb: 5 });
  tmdb.fetchTrending.mockRejectedValueOnce(new Failure('timeout')).mockResolvedValue([tmdbItem(5)]);
  tmdb.fetchTopRated.mockResolvedValue([tmdbItem(5)]);
  for (const row of [[], [1], [1]]) {
    await films.loadMissingTmdbRows();
    expect(ids(films.trendingRow)).toEqual(row);
  }
  expect(tmdb.fetchTrending).toHaveBeenCalledTimes(2);
  expect(tmdb.fetchTopRated).toHaveBeenCalledTimes(1);
});

it('reloads only the loaded TMDB rows for another language, and drops a list that arrives after a reset', async () => {
  const { films, tmdb } = await openFilms({ name: 'Arena', tmdb: 5 }, { name: 'Bridge', tmdb: 6 });
  tmdb.fetchTrending.mockResolvedValueOnce([tmdbItem(5)]).mockResolvedValue([tmdbItem(6)]);
  await films.loadTrending();
  const reload = films.reloadTmdbRows();
  expect(films.trendingRow).toEqual([]);
  await reload;
  expect(ids(films.trendingRow)).toEqual([2]);
  expect(tmdb.fetchTopRated).not.toHaveBeenCalled();

  const late = films.loadTrending();
  films.reset();
  await Promise.all([late, films.loadItems()]);
  expect(films.trendingRow).toEqual([]);
});
