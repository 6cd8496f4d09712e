import { beforeEach, expect, it, vi } from 'vitest';
import type { Row } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import { readTitleName } from '#text/title_names.ts';
import { testContext } from '../testing.ts';
import { TmdbHttpError } from '../tmdb/tmdb_api.ts';
import { type NamedTitle, ShownTitles } from './shown_titles.ts';

beforeEach(() => void vi.useFakeTimers());

const LISTED_NAMES: Record<number, string> = { 2: 'ナルト S02', 4: 'Dune\u00a0(2021)' };

function start(
  get: (path: string) => Promise<Row>,
  disk = new Map<string, Uint8Array>(),
  earlierBackdrops = '',
) {
  const state = { language: 'en-US', playlistId: 'home', hasFilmData: true };
  const titles = new ShownTitles({
    api: {
      get,
      get hasFilmData() {
        return state.hasFilmData;
      },
    },
    artworkUrls: testContext.artworkUrls,
    files: {
      read: async (path) => disk.get(path) ?? new TextEncoder().encode('{"damaged'),
      write: async (path, bytes) => void disk.set(path, bytes),
    },
    language: () => state.language,
    activePlaylistId: () => state.playlistId,
    listedNameOf: (_, tmdbId) => LISTED_NAMES[tmdbId] ?? null,
    isDescribed: (_, listedName) => !listedName.endsWith(' 2'),
    translationOf: ({ tmdbId }) => (tmdbId === 6 ? 'The Bridge' : null),
    preferences: { getText: () => earlierBackdrops, remove: async () => {} },
    readName: ({ item, listedName }) => (item ? { ...readTitleName(listedName!), languages: ['fr'] } : null),
    posterOf: ({ item }) => (item ? 'http://list.example/lent.jpg' : null),
  });
  return { titles, state, disk };
}

const listed = (tmdbId: number | null, name: string, year: number | null = null): NamedTitle => ({
  kind: 'series',
  tmdbId,
  title: name,
  listedName: name,
  year,
  posterUrl: 'http://list.example/a.jpg',
  item: { playlistId: 'home', id: '1' },
});

it('asks for a title only once its playlist has film data', async () => {
  const get = vi.fn(async () => ({ name: 'Dune' }));
  const { titles, state } = start(get);
  const title = listed(7, 'Dune : Première partie');
  state.hasFilmData = false;
  expect(titles.isSettled(title)).toBe(true);
  await titles.load(title);
  expect(get).not.toHaveBeenCalled();
  state.hasFilmData = true;
  await titles.load(title);
  expect(titles.of(title).name).toBe('Dune');
});

it.each<[NamedTitle, string]>([
  [listed(1, 'La Rivière après la pluie'), 'The River after the Rain'],
  [listed(1, 'La Rivière', 2004), 'The River after the Rain'],
  // Another title by mistake
  [listed(1, 'La Rivière', 1998), 'La Rivière'],
  [listed(1, 'La Rivière\u00a0(1998)', 1998), 'La Rivière\u00a0(1998)'],
  [listed(1, 'La Rivière 2'), 'La Rivière 2'],
  [listed(2, 'ナルト S02', 2011), 'Naruto S02'],
  [{ kind: 'series', tmdbId: 2, title: 'Naruto' }, 'Naruto'],
  [listed(3, 'The Office\u00a0(US)'), 'The Office\u00a0(US)'],
  [listed(4, 'Dune : Première partie\u00a0(2021)'), 'Dune\u00a0(2021)'],
  [{ kind: 'series', tmdbId: 4, title: 'Dune' }, 'Dune\u00a0(2021)'],
  [listed(5, 'Unknown'), 'Unknown'],
  [listed(null, 'Unknown'), 'Unknown'],
  // Known from another row of the playlist only
  [listed(6, 'Le Pont'), 'The Bridge'],
])('calls %o "%s"', (title, name) => {
  const { titles } = start(async () => ({}));
  const names = ['The River after the Rain', 'Naruto', 'The Office', 'Dune'];
  const series = { kind: 'series', year: 2003, posterUrl: '/p.jpg' } as const;
  titles.learn(names.map((title, at) => ({ ...series, tmdbId: at + 1, title })));
  titles.learn([{ ...series, kind: 'movie', tmdbId: 5, title: 'A film' }]);
  titles.learn([{ ...series, tmdbId: 5, title: 'Inconnu' }], 'fr-FR');
  expect(titles.of(title).name).toBe(name);
});

it('asks TMDB once for a name, remembers it for the next run, and asks again after being offline', async () => {
  const get = vi.fn(async (path: string): Promise<Row> => {
    if (path === '/tv/404') throw new TmdbHttpError(404);
    return {
      name: 'The River',
      first_air_date: '2004-03-09',
      poster_path: '/p.jpg',
      backdrop_path: '/b.jpg',
    };
  });
  const first = start(get);
  const river = listed(1, 'La Rivière');
  get.mockRejectedValueOnce(new Failure('timeout'));
  await first.titles.load(river);
  expect([first.titles.isSettled(river), first.titles.of(river).name]).toEqual([false, 'La Rivière']);
  const aborted = AbortSignal.abort();
  await Promise.all([river, river, listed(404, 'Gone')].map((title) => first.titles.load(title)));
  await first.titles.load(listed(7, 'Scrolled past'), aborted);
  expect(get.mock.calls.map(([path]) => path)).toEqual(['/tv/1', '/tv/1', '/tv/404']);
  await vi.runAllTimersAsync();

  const second = start(get, first.disk);
  await second.titles.warmUp();
  const backdropUrl = 'https://img.example/t/p/w1280/b.jpg';
  expect(second.titles.of(river)).toEqual({
    name: 'The River',
    posterUrl: 'https://img.example/t/p/w342/p.jpg',
    backdropUrl,
  });
  expect([river, listed(404, 'Gone')].map((title) => second.titles.isSettled(title))).toEqual([true, true]);
  second.state.language = 'fr-FR';
  expect(second.titles.of(river)).toEqual({ name: 'La Rivière', posterUrl: river.posterUrl, backdropUrl });
});

it('asks once more for the wide picture of a title that earlier versions have saved, if it is drawn wide', async () => {
  const saved = {
    'cache/tmdb_names.json': '{"tv:1:en-US":{"n":"The River"},"tv:2:en-US":{"n":"Naruto"}}',
    'cache/tmdb_posters.json': '{"tv:1:en-US":"/p.jpg","tv:2:en-US":"/q.jpg"}',
  };
  const disk = new Map(Object.entries(saved).map(([path, json]) => [path, new TextEncoder().encode(json)]));
  const get = vi.fn(async () => ({ name: 'The River', backdrop_path: '/b.jpg' }));
  const { titles } = start(get, disk, '{"tv:2":{"b":"/earlier.jpg","y":"2011"}}');
  await titles.warmUp();
  const [river, naruto] = [listed(1, 'La Rivière'), listed(2, 'Naruto')];
  expect([river, naruto].map((title) => titles.isSettled(title))).toEqual([true, true]);
  expect([river, naruto].map((title) => titles.isSettled(title, true))).toEqual([false, true]);
  for (const title of [river, river, naruto]) await titles.load(title, undefined, true);
  expect(get).toHaveBeenCalledOnce();
  expect([river, naruto].map((title) => titles.of(title).backdropUrl)).toEqual([
    'https://img.example/t/p/w1280/b.jpg',
    'https://img.example/t/p/w1280/earlier.jpg',
  ]);
});

it('finds a title without a TMDB id by one search, and remembers also that it found none', async () => {
  const river = { id: 1, name: 'The River', first_air_date: '2004-03-09', poster_path: '/p.jpg' };
  const others = [2, 3].map((id) => ({ id, name: `Harbour ${id}` }));
  const get = vi.fn(
    async (_: string, { query }: Record<string, string> = {}): Promise<Row> => ({
      results: query === 'Port' ? others : [river],
    }),
  );
  const first = start(get);
  get.mockRejectedValueOnce(new Failure('timeout'));
  const titles = [
    listed(null, 'La Rivière (2004)'),
    // Its name is another one than TMDB's, and no year proves that they mean the same title.
    listed(null, 'Rivière'),
    listed(null, 'Port'),
    { ...listed(null, 'Elsewhere'), item: undefined },
  ];
  for (const title of [titles[0]!, ...titles]) await first.titles.load(title);
  expect(get).toHaveBeenCalledTimes(4);
  await vi.runAllTimersAsync();

  const second = start(get, first.disk);
  await second.titles.warmUp();
  expect(titles.map((title) => second.titles.of(title).name)).toEqual([
    'The River',
    'Rivière',
    'Port',
    'Elsewhere',
  ]);
  expect(titles.map((title) => second.titles.isSettled(title))).toEqual([true, true, true, true]);
});

it.each([
  [null, 1000, 'guess'],
  [null, 999, 'search'],
  [2004, 1000, 'search'],
])('checks by one search what was only matched by its name and the year %s', async (year, votes, source) => {
  const results = [
    { id: 1, name: 'Port', first_air_date: '2004-03-09', vote_count: 100_000 },
    { id: 2, name: 'Port', first_air_date: '1950-01-01', vote_count: votes },
  ];
  const get = vi.fn(async (path: string): Promise<Row> => (path === '/search/tv' ? { results } : {}));
  const { titles } = start(get);
  const port = listed(null, year ? `Port (${year})` : 'Port');
  titles.identify([{ ...port, tmdbId: 2 }]);
  for (const _ of [1, 2]) await titles.load(port);
  expect([...titles.identities.of('home', 'series')]).toMatchObject([{ tmdbId: 1, source }]);
  expect(get).toHaveBeenCalledOnce();
});

it('remembers which title a page has found for an entry without a TMDB id', async () => {
  const { titles, state } = start(async () => ({ name: 'The River' }));
  const river = listed(null, 'La Rivière', 2004);
  titles.identify([{ ...river, tmdbId: 1 }]);
  await titles.load(river);
  const elsewhere = { ...river, item: { playlistId: 'other', id: '1' } };
  // Progress and bookmarks only have the name.
  const { item: _, ...saved } = { ...river, year: null };
  expect([river, saved, { ...river, year: 1990 }, elsewhere].map((title) => titles.of(title).name)).toEqual([
    'The River',
    'The River',
    'La Rivière',
    'La Rivière',
  ]);
  // Another playlist may call another film so.
  state.playlistId = 'other';
  expect([saved, { ...saved, savedFrom: 'home' }].map((title) => titles.of(title).name)).toEqual([
    'La Rivière',
    'The River',
  ]);
});

it('asks again for what has got old, and shows the new answer at the next visit', async () => {
  const details: Row = { name: 'Untitled Harbour Project', poster_path: '/a.jpg' };
  const get = vi.fn(
    async (path: string): Promise<Row> => (path === '/search/tv' ? { results: [] } : details),
  );
  const first = start(get);
  const titles = [listed(1, 'Le Port'), listed(null, 'Rivière', 2026)];
  for (const title of titles) await first.titles.load(title);
  await vi.runAllTimersAsync();

  vi.setSystemTime(Date.now() + 31 * 86_400_000);
  get.mockClear();
  Object.assign(details, { name: 'The Harbour', poster_path: '/b.jpg' });
  const { titles: later } = start(get, first.disk);
  await later.warmUp();
  const [harbour] = titles as [NamedTitle];
  const leave = later.noteOnScreen(harbour, later.of(harbour).name);
  expect(titles.map((title) => [later.isSettled(title), later.isComplete(title)])).toEqual([
    [true, false],
    [true, false],
  ]);
  for (const _ of [1, 2]) for (const title of titles) await later.load(title);
  expect(get.mock.calls.map(([path]) => path)).toEqual(['/tv/1', '/search/tv']);
  expect(later.of(harbour)).toMatchObject({
    name: 'Untitled Harbour Project',
    posterUrl: expect.stringContaining('/a.jpg'),
  });
  leave();
  expect(later.of(harbour)).toMatchObject({
    name: 'The Harbour',
    posterUrl: expect.stringContaining('/b.jpg'),
  });
});

it('takes new names from rows of film data, without a request', async () => {
  const get = vi.fn(async (): Promise<Row> => ({ name: 'Untitled Harbour Project', poster_path: '/a.jpg' }));
  const { titles } = start(get);
  const harbour = listed(1, 'Le Port');
  await titles.load(harbour);
  vi.setSystemTime(Date.now() + 31 * 86_400_000);
  titles.learn([{ kind: 'series', tmdbId: 1, title: 'The Harbour', year: 2026, posterUrl: '/b.jpg' }]);
  await vi.runAllTimersAsync();
  await titles.load(harbour);
  expect([titles.of(harbour).name, get.mock.calls.length]).toEqual(['The Harbour', 1]);
});

it('shows a title that TMDB has only now under its new name once its tiles have gone, and on its page at once', async () => {
  let isKnown = false;
  const river = { id: 3, name: 'The River', first_air_date: '2026-01-01', poster_path: '/p.jpg' };
  const get = vi.fn(async (path: string): Promise<Row> => {
    if (path === '/search/tv') return { results: isKnown ? [river] : [] };
    if (isKnown) return river;
    throw new TmdbHttpError(404);
  });
  const { titles } = start(get);
  const unknown = [listed(3, 'Le Fleuve'), listed(null, 'Le Fleuve (2026)', 2026)];
  for (const title of unknown) await titles.load(title);
  isKnown = true;
  vi.setSystemTime(Date.now() + 4 * 86_400_000);
  for (const title of unknown) {
    const leave = titles.noteOnScreen(title, titles.of(title).name);
    const drawn = titles.of(title);
    expect(drawn).toMatchObject({ name: 'Le Fleuve', posterUrl: 'http://list.example/a.jpg' });
    await titles.load(title);
    expect([titles.of(title), titles.isOutdated(title)]).toEqual([drawn, true]);
    expect(titles.of(title, 'w342', true)).toMatchObject({ name: 'The River' });
    leave();
    expect(titles.of(title).name).toBe('The River');
  }
  // What has not changed wakes no other tile.
  const leave = titles.noteOnScreen(unknown[0]!, 'The River');
  titles.learn([{ kind: 'series', tmdbId: 3, title: 'The River', year: 2026, posterUrl: '/p.jpg' }]);
  await vi.runAllTimersAsync();
  const { revision } = titles;
  leave();
  expect(titles.revision).toBe(revision);
});
