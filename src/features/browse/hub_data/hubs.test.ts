/*
 * Checks the browse hubs from the outside: a list of films or series, a fake backend for the
 * platform catalogue and a small library go in, and the rows, hero and platform pages that come
 * out are compared. Most tests call openIndex, change categories, hidden ids, trending titles or
 * the library, then await ensureKindIndexed before they read hubOf. Where work goes on after that
 * call, they poll with vi.waitFor. The last tests leave the hub out and check how the platform
 * catalogue is parsed, stored and asked for again.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import type { CallOptions } from '#core/net/backend_client.ts';
import { WholeAnswer } from '#core/net/whole_answer.ts';
import { SeriesStore } from '#features/catalogue';
import type { TmdbNames } from '#features/metadata';
import { createTestPlatform } from '#host/testing/platform.ts';
import { parsePlatformCatalogue } from '#provider/catalogue/platform_catalogue.ts';
import {
  createParts,
  inPlaceWork,
  openFilms,
  seriesOf,
  tmdbItem,
} from '../../catalogue/testing/title_stores.ts';
import { createHubs, createPlatforms } from '../testing/hubs.ts';
import { CataloguePlatforms } from './catalogue_platforms.ts';
import { type CatalogueHub, type EntryRow, type HubProgress, isAwaitedRow } from './hub.ts';

/**
 * Both ends are included: range(13, 18) gives six numbers, and range(1, 8) eight.
 */
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);
/**
 * The fields from `more` are spread last, so they can add to the name and the TMDB id or replace
 * them. The rows begin at 1, so a title's TMDB id is also its place in the list, and the expected
 * entry ids below count on that.
 */
const titleRows = (count: number, more: (n: number) => object = () => ({})) =>
  range(1, count).map((n) => ({ name: `Title no${n}x`, tmdb: n, ...more(n) }));
/** Higher ids are more popular. */
const listed = (id: string, ids: number[], more = {}) => ({
  id,
  items: ids.map((n) => ({
    id: n,
    t: `Listed ${n}`,
    v: 8,
    vc: 600,
    p: n,
    g: [18],
    bd: `/${n}.jpg`,
    d: '1990-06-15',
    ...more,
  })),
});
/**
 * The genre key `x` is no number. The platform page further down is expected to name genre 18 and
 * nothing else.
 */
const documentOf = (...platforms: object[]) =>
  JSON.stringify({ genres: { 18: 'Drama', x: 'None' }, platforms });

/**
 * Ids count from '1' in the order of the names, so the second name belongs to the rows with
 * category_id 2.
 */
const categoriesOf = (...names: string[]) => names.map((name, at) => ({ id: String(at + 1), name }));

/** `inGerman` is the catalogue for viewers who read German. */
function createBackend(body: string, inGerman = body, ready?: Promise<void>) {
  // This object is handed out and read anew at every call, after `ready` has settled. A test can
  // therefore let one request succeed and then set another status for the next one.
  const response = { status: 200, body };
  const get = vi.fn(async (_path?: string, { headers }: CallOptions = {}) => {
    await ready;
    // Compares the whole header, so just the plain value 'de' gets the German document. A request
    // without headers gets the usual body.
    const isGerman = headers?.['Accept-Language'] === 'de';
    return new WholeAnswer(
      { status: response.status, address: '', headers: [] },
      new TextEncoder().encode(isGerman ? inGerman : response.body),
    );
  });
  return { response, get };
}
interface IndexOptions {
  hasFilmData?: boolean;
  hasPages?: boolean;
  language?: string;
  shows?: ReturnType<typeof seriesOf>;
  inGerman?: string;
  names?: TmdbNames;
  /** The platform catalogue comes after that. */
  ready?: Promise<void>;
}

async function openIndex(
  body: string,
  filmRows: Record<string, unknown>[],
  {
    shows = seriesOf(),
    inGerman,
    names,
    ready,
    hasFilmData = true,
    hasPages = false,
    language = 'en',
  }: IndexOptions = {},
) {
  const { films, hidden, tmdb, identities, language: inUse } = await openFilms(...filmRows);
  inUse.code = language;
  // Films computes this value in a getter, so the getter itself is replaced. A test can replace it
  // again later to turn a list into a portal in the middle of its run.
  vi.spyOn(films, 'hasPages', 'get').mockReturnValue(hasPages);
  const series = new SeriesStore(createParts<'series'>(shows).parts);
  await series.loadItems();
  await series.titlesIndexed();
  const http = createBackend(body, inGerman, ready);
  const platforms = createPlatforms(http, inPlaceWork);
  const loaded = platforms.ensureCatalogueLoaded();
  // With `ready` given, the load cannot end before the test settles that promise, and waiting for
  // it here would block the test for good.
  if (!ready) await loaded;
  // The hubs get functions that read this object at each call, so a test may put new arrays into
  // it after the index is open, as long as it changes the properties of this very object.
  const library = {
    progress: [] as HubProgress[],
    favourites: [] as { title: string; tmdbId: number | null; year: number | null }[],
  };
  const index = createHubs({
    films,
    series,
    work: inPlaceWork,
    names,
    // Without a language, the instance loaded above is used. With one, a new instance is made on
    // the same backend, which is how the German document gets requested.
    platforms: (_, language) => (language ? createPlatforms(http, inPlaceWork, language) : platforms),
    hasFilmData: () => hasFilmData,
    language: () => language,
    continueWatching: () => library.progress,
    favourites: () => library.favourites,
  });
  return { index, films, hidden, tmdb, identities, library };
}
/**
 * The cast hides that a row may be missing: find then gives undefined, and the test stops with a
 * TypeError as soon as entries are read.
 */
const rowOf = ({ rows }: Pick<CatalogueHub<unknown>, 'rows'>, id: string) =>
  rows.find((row) => row.id === id) as EntryRow;
const idsOf = (row: Pick<EntryRow, 'entries'>) => row.entries.map(({ entry: item }) => item.id);

it('builds the film hub from platforms, trending titles, categories and the library', async () => {
  const { index, films, tmdb, library } = await openIndex(
    documentOf(listed('netflix', range(1, 8)), listed('prime', [8, 9, 99]), listed('unknown', [10])),
    titleRows(20, (n) => (n > 12 ? { category_id: 15 } : {})),
  );
  // One category can stand for several ids, joined by a comma. Titles 13 to 20 carry id 15, which
  // makes the eight titles of the disney tile below.
  await films.seedCategories([{ id: '12,15', name: 'FR | DISNEY+' }], null as never);
  // Title 99 is trending but not in the playlist of 20, so 11 and 2 are the ones left to lead the
  // top 10.
  tmdb.fetchTrending.mockResolvedValue([tmdbItem(99), tmdbItem(11, 'Trending'), tmdbItem(2)]);
  await films.tmdbLists.loadTrending();
  // The two positions lie on either side of a limit: 552 of 600 seconds is exactly 92 per cent,
  // 551 is a little less. One resume entry is expected from the two, and its remaining time of
  // under a minute is given as 1.
  const entry = { mediaType: 'movie', streamId: 1, durationMs: 600_000 };
  library.progress = [
    { ...entry, positionMs: 552_000 },
    { ...entry, positionMs: 551_000 },
  ];
  library.favourites = [{ title: 'Title no12x', tmdbId: null, year: null }];
  await index.ensureKindIndexed('movie');

  const hub = index.hubOf('movie');
  expect(hub.rows.map(({ id }) => id)).toEqual([
    'resume',
    'top10',
    'platforms',
    'favorites',
    'bestOf',
    'classics',
  ]);
  expect(hub.rows[0]).toMatchObject({ resume: [{ minutesLeft: 1 }] });
  // First come the trending titles in their own order, 11 and 2, then the listed ones by
  // popularity from 9 down to 1, without 2 because it is there already. Title 10 is listed just
  // under the id `unknown` and does not appear.
  expect(idsOf(rowOf(hub, 'top10'))).toEqual([11, 2, 9, 8, 7, 6, 5, 4, 3, 1]);
  expect(hub.hero[0]).toMatchObject({ title: 'Trending', rank: 1, backdropUrl: 'w1280/11.jpg' });
  // toMatchObject compares arrays at full length, so this also says that prime has no tile. Of its
  // titles 8, 9 and 99, the playlist has two.
  expect(hub.rows[2]).toMatchObject({
    tiles: [
      { platform: 'netflix', count: 8 },
      { platform: 'disney', count: 8 },
    ],
  });
  // Title 8 is on both platforms and keeps the label netflix even in the entries of prime.
  expect(hub.byPlatform.get('prime')).toMatchObject([{ platform: 'netflix' }, { platform: 'prime' }]);

  const page = index.platformPage('netflix', 'movie')!;
  expect(page.rows.map(({ id }) => id)).toEqual(['hubTop10', 'hubTopRated', 'hubGenre']);
  expect(page.genres).toEqual([{ genreId: 18, name: 'Drama', count: 8 }]);
  // Two titles are too few for rows and genres, yet the page exists and has a hero. A platform
  // without titles has no page at all, as the next line shows.
  expect(index.platformPage('prime', 'movie')).toMatchObject({ rows: [], genres: [], hero: { tmdbId: 8 } });
  expect(index.platformPage('canal', 'movie')).toBeNull();

  await index.ensureKindIndexed('movie');
  // Compared by identity: when nothing has changed, indexing again must hand back the same object,
  // so that screens have no reason to draw anew.
  expect(index.hubOf('movie')).toBe(hub);
  library.favourites = [];
  await index.ensureKindIndexed('movie');
  // The others are not drawn again.
  expect(index.hubOf('movie').rows).toEqual(hub.rows.filter((row) => row.id !== 'favorites'));
  expect(index.hubOf('movie').rows[0]).toBe(hub.rows[0]);
  // No indexing happens between this change and the next read, so the rows have to vanish at the
  // read itself.
  vi.spyOn(films, 'hasPages', 'get').mockReturnValue(true);
  expect(index.hubOf('movie').rows).toEqual([]);
});

it('keeps the place of the hero, the top 10 and the platforms while these load', async () => {
  let resolve = () => {};
  // The function given to a promise runs at once, so `resolve` already holds the real one when the
  // test calls it further down.
  const ready = new Promise<void>((done) => {
    resolve = done;
  });
  const { index, films, tmdb } = await openIndex(
    documentOf(listed('netflix', range(1, 8))),
    titleRows(8, () => ({ added: '1' })),
    { ready },
  );
  await index.ensureKindIndexed('movie');
  // Neither trending titles nor the platform catalogue have arrived. Once trending titles are
  // there, the hero is settled with a single title, while the two rows that need the catalogue go
  // on waiting.
  expect(index.hubOf('movie').isAwaitingHero).toBe(true);
  tmdb.fetchTrending.mockResolvedValue([tmdbItem(1)]);
  await films.tmdbLists.loadTrending();
  await index.ensureKindIndexed('movie');
  const { hero, isAwaitingHero, rows } = index.hubOf('movie');
  expect([hero.length, isAwaitingHero]).toEqual([1, false]);
  expect(rows.map((row) => [row.id, isAwaitedRow(row)])).toEqual([
    ['top10', true],
    ['platforms', true],
  ]);
  resolve();
  // Nothing asks for indexing again after the catalogue arrives. The hub has to take it in by
  // itself, which needs some turns of the event loop, hence the polling.
  await vi.waitFor(() =>
    expect(index.hubOf('movie').rows[1]).toMatchObject({ tiles: [{ platform: 'netflix', count: 8 }] }),
  );
});

it('finds the titles of platforms and the favourites that the playlist lists in another language', async () => {
  // Both documents list the same TMDB id under different titles. The playlist rows carry no TMDB
  // id, so a match has to come from the title, and just the German one fits.
  const catalogueOf = (title: string) => documentOf(listed('netflix', [7], { t: title }));
  const { index, hidden, library } = await openIndex(
    catalogueOf('The Bridge'),
    [{ name: 'DE - Die Brücke' }, { name: 'DE - Der Pate', category_id: 3 }],
    {
      inGerman: catalogueOf('Die Brücke'),
      names: { year: 1972, originalTitle: null, translations: [{ language: 'de', title: 'Der Pate' }] },
    },
  );
  // What the viewer has chosen stays.
  hidden.hide('3');
  // The favourite is stored under its English title, which the playlist does not have. The link to
  // entry 2 is the German translation in `names`. Its category 3 is hidden, and the favourite is
  // still expected.
  library.favourites = [{ title: 'The Godfather', tmdbId: 238, year: 1972 }];
  await index.ensureKindIndexed('movie');
  await vi.waitFor(() => {
    const { byPlatform, rows } = index.hubOf('movie');
    expect(byPlatform.get('netflix')).toMatchObject([{ entry: { id: 1 }, title: 'The Bridge' }]);
    expect(idsOf(rowOf({ rows }, 'favorites'))).toEqual([2]);
  });
});

it('completes the hub from the list once film data knows too few titles, and is empty at once after a reset', async () => {
  const { index, films, hidden } = await openIndex(
    documentOf(listed('netflix', range(1, 8))),
    titleRows(8, (n) => ({ category_id: n })),
  );
  await index.ensureKindIndexed('movie');
  const rowIds = () => index.hubOf('movie').rows.map(({ id }) => id);
  // All eight titles are known to film data here, which is enough for its own rows, and no row of
  // the list is added.
  expect(rowIds()).toEqual(['top10', 'platforms', 'bestOf', 'classics']);
  // Five titles remain. The hero of the list takes all five, and a quarter of five rounded up is
  // 2, below the three that a row needs, so no listAdded appears. With no category row either,
  // listAll steps in.
  hidden.hide('3', '4', '5');
  // Its categories have one title each.
  await vi.waitFor(() => expect(rowIds()).toEqual(['top10', 'listAll']));
  expect(index.hubOf('movie').hero).toHaveLength(5);
  films.reset();
  // Read without any waiting after the reset: old titles must not stay visible until the next
  // indexing.
  expect([index.isIndexed('movie'), index.hubOf('movie').hero]).toEqual([false, []]);
});

/**
 * The expected rows are written as their ids in order, joined by spaces. A category row has its
 * label after a colon.
 */
const ofFilmData = 'top10 platforms bestOf classics';
const ofList = 'listAdded listCategory:Drama listCategory:Arabic';
// The English viewer can read 12 of the 18 titles. Five go to the hero and five to listAdded, and
// the two left are too few for listRated. For the Arabic viewer all 18 count: the hero takes 18 to
// 14, listAdded 13 to 9, and listRated gets 8 to 4, just the five it needs.
it.each<[string, IndexOptions & { known?: number[]; hide?: string }, string]>([
  ['film data knows enough', {}, ofFilmData],
  ['film data knows two titles', { known: [1, 2] }, ofList],
  [
    'film data knows none, and a category is hidden',
    { known: [99], hide: '2' },
    'listAdded listCategory:Drama',
  ],
  ['film data describes the pages of a portal', { hasPages: true }, ''],
  ['there is no film data', { hasFilmData: false }, ofList],
  ['there is none, for the pages of a portal', { hasFilmData: false, hasPages: true }, ofList],
  ['all that the viewer can read is hidden', { hasFilmData: false, hide: '1' }, 'listCategory:Arabic'],
  [
    'the viewer reads Arabic',
    { hasFilmData: false, language: 'ar' },
    'listAdded listRated listCategory:العربية listCategory:EN · Drama',
  ],
])(
  'shows the rows of film data or of the list: %s',
  async (_, { known = range(1, 12), hide, ...options }, rows) => {
    const { index, films, hidden } = await openIndex(
      documentOf(listed('netflix', known)),
      [
        ...titleRows(12, (n) => ({ category_id: 1, added: n, rating: n / 2 })),
        ...range(13, 18).map((n) => ({ name: `فيلم ${n}`, category_id: 2, added: n })),
      ],
      options,
    );
    await films.seedCategories(categoriesOf('EN | DRAMA', 'AR | FILMS'), null as never);
    if (hide) hidden.hide(hide);
    await index.ensureKindIndexed('movie');
    const hub = index.hubOf('movie');
    const shown = hub.rows.map((row) => {
      const { category } = row as EntryRow;
      return category ? `${row.id}:${category.label}` : row.id;
    });
    expect(shown.join(' ')).toBe(rows);
    // Rows of platform tiles have no entries, so they are passed over here.
    const entries = hub.rows.flatMap((row) => ('entries' in row ? row.entries : []));
    expect(entries.filter(({ platform }) => platform !== null && platform !== 'netflix')).toEqual([]);
  },
);

it('keeps places for film data that fails, until it has failed twice', async () => {
  // Just the two timeout functions are faked. Dates and promises go on as usual, so the polling
  // below still works on real results.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { index } = await openIndex(
    '',
    titleRows(12, (n) => ({ added: n })),
  );
  const rowIds = () => index.hubOf('movie').rows.map(({ id }) => id);
  await index.ensureKindIndexed('movie');
  // Asking again depends on somebody watching. The function that watch returns ends it, and is
  // kept for the end of the test so that no timer outlives it.
  onTestFinished(index.watch('movie'));
  expect(rowIds()).toEqual(['top10', 'platforms']);
  // An empty body is no valid document and counts as a failure. The second attempt falls within
  // these four seconds, and then the list's own rows replace the places that were kept.
  await vi.advanceTimersByTimeAsync(4000);
  await vi.waitFor(() => expect(rowIds()).toEqual(['listAdded', 'listAll']));
});

it.each([true, false])(
  'has one tile of entries that have turned out to be one title before a screen is drawn, with film data: %s',
  async (hasFilmData) => {
    const { index, films, identities } = await openIndex(
      documentOf(listed('netflix', range(1, 12))),
      [
        ...titleRows(12),
        ...['FR - Le Parrain', 'The Godfather', ...range(1, 8).map((n) => `Novelty no${n}x`)].map(
          (name, at) => ({ name: `${name} (${new Date().getFullYear()})`, added: 99 - at }),
        ),
      ],
      { hasFilmData, language: 'fr' },
    );
    await index.ensureKindIndexed('movie');
    const titles = () => {
      const { hero, rows } = index.hubOf('movie');
      const recent = rowOf({ rows }, hasFilmData ? 'recent' : 'listAdded');
      // Without film data the five newest titles stand in the hero and are left out of the row
      // below, so both are joined before the first four are compared.
      return [...(hasFilmData ? [] : hero), ...recent.entries].map(({ title }) => title).slice(0, 4);
    };
    expect(titles()).toEqual(['Le Parrain', 'The Godfather', 'Novelty no1x', 'Novelty no2x']);
    for (const listedName of ['Le Parrain', 'The Godfather'])
      identities.set(listedName, new Date().getFullYear(), 238);
    // From here on both names have the id 238. The next lines read the hub without waiting, so the
    // second tile must be gone before the list has been surveyed again, and a spare title moves up
    // in its place.
    films.mergeCopies();
    const merged = ['Le Parrain', 'Novelty no1x', 'Novelty no2x', 'Novelty no3x'];
    expect(titles()).toEqual(merged);
    // The list is read again, which moves nothing.
    const shown = index.hubOf('movie');
    // A different object is the sign that the new survey has arrived. Comparing the titles before
    // that would test the old hub twice.
    await vi.waitFor(() => expect(index.hubOf('movie')).not.toBe(shown));
    expect(titles()).toEqual(merged);
  },
);

it('begins with the newest title also where only its entry in another language has a poster', async () => {
  // The two last rows share TMDB id 99 and are one title. The viewer reads English, so the title
  // comes from the entry without an icon, and the poster from the French one.
  const { index } = await openIndex(
    '',
    [
      ...titleRows(12, (n) => ({ added: n })),
      { name: 'EN - Dune: Part Two', tmdb: 99, added: 99, stream_icon: '' },
      { name: 'FR - Dune : Deuxième partie', tmdb: 99, added: 99 },
    ],
    { hasFilmData: false },
  );
  await index.ensureKindIndexed('movie');
  const [first] = index.hubOf('movie').hero;
  expect([first?.title, first?.posterUrl]).toEqual(['Dune: Part Two', 'a.jpg']);
});

it('fills the hub of a list without film data from the list itself', async () => {
  const film = (name: string, category_id: string, rating: number, added: number) => ({
    name,
    category_id,
    rating,
    added,
  });
  // Forty films rated 5 with rising dates, enough to fill whatever the few special films below
  // leave open.
  const archive = range(1, 40).map((n) => film(`Archive ${n} (1990)`, '1', 5, n));
  const { index, films, tmdb } = await openIndex(
    documentOf(listed('netflix', range(1, 8))),
    [
      ...archive,
      film('Dune (2021)', '2', 9.1, 99),
      film('FR - Dune (2021)', '3', 9.1, 98),
      film('FR - Minuit (2022)', '3', 5, 100),
      film('Late Nights (2020)', '4', 9.4, 97),
      film('Nobody Knows It (2020)', '2', 10, 50),
      ...range(1, 4).map((n) => film(`Sharp ${n} 4K`, '2', 8 + n / 10, n)),
      film('Without Picture (2020)', '2', 9.2, 99),
    ].map((row, at, { length }) => (at === length - 1 ? { ...row, stream_icon: '' } : row)),
    { hasFilmData: false },
  );
  tmdb.fetchTrending.mockResolvedValue([tmdbItem(1)]);
  // Category 4 gets a name for adults, which keeps Late Nights out of the hero and the rows in
  // spite of its date and its rating of 9.4.
  await films.seedCategories(categoriesOf('EN | ARCHIVE', 'EN | DRAMA', 'FR | FILMS', 'XXX'), null as never);
  await index.ensureKindIndexed('movie');

  const { hero, rows } = index.hubOf('movie');
  // The newest film is French, and the viewer is not.
  expect(hero.map(({ title }) => title)).toEqual([
    'Dune',
    'Nobody Knows It',
    'Archive 40',
    'Archive 39',
    'Archive 38',
  ]);
  // FR | FILMS has two films, fewer than a category needs. There is no listUhd either: the four
  // films in 4K already stand in listRated. Archive with 40 films comes before Drama with seven.
  expect(rows.map((row) => [row.id, (row as EntryRow).category?.label].join(' ').trim())).toEqual([
    'listAdded',
    'listRated',
    'listCategory Archive',
    'listCategory Drama',
  ]);
  const [added, rated, , drama] = rows as EntryRow[];
  // A rating of 10 is above what the survey believes, so Nobody Knows It is not ranked, and Dune
  // is already in the hero. Sharp 4 with 8.4 is therefore the first.
  expect(rated!.entries.slice(0, 4).map(({ title }) => title)).toEqual([
    'Sharp 4',
    'Sharp 3',
    'Sharp 2',
    'Sharp 1',
  ]);
  // What has no picture comes last.
  expect(drama!.entries.map(({ title }) => title).at(-1)).toBe('Without Picture');
  const above = [...hero, ...added!.entries, ...rated!.entries].map(({ title }) => title);
  expect(new Set(above).size).toBe(above.length);
});

it('shows each title once on a platform, and of a category the entries that lie in it', async () => {
  // Entries 9 to 16 are French copies of entries 1 to 8, with the same TMDB ids.
  const rows = range(1, 16).map((n) =>
    n > 8
      ? { name: `FR - Titre no${n - 8}x`, tmdb: n - 8, category_id: 2 }
      : { name: `EN - Title no${n}x`, tmdb: n, category_id: 1 },
  );
  const openHub = async (hasFilmData: boolean) => {
    const { index, films } = await openIndex(documentOf(listed('netflix', range(1, 8))), rows, {
      hasFilmData,
    });
    await films.seedCategories(categoriesOf('EN | DRAMA', 'FR | NETFLIX'), null as never);
    await index.ensureKindIndexed('movie');
    return index.hubOf('movie');
  };
  const { byPlatform } = await openHub(true);
  // The category FR | NETFLIX puts the French copies on the platform too, but each title counts
  // once, by the entry the English viewer can read.
  expect(idsOf({ entries: byPlatform.get('netflix')! })).toEqual(range(1, 8));
  const ofCategories = (await openHub(false)).rows.filter(
    (row): row is EntryRow => row.id === 'listCategory',
  );
  expect(ofCategories.map(idsOf)).toEqual([range(1, 8), range(9, 16)]);
});

it.each([
  [false, ['Drama 6', 'Action 3'], 9],
  [true, ['Action null', 'Drama null'], null],
])(
  'orders categories by size and says how many titles they have, unless a portal knows more: %s',
  async (hasPages, rows, onNetflix) => {
    // The conditions give 3, 6 and 9 titles to categories 1, 2 and 3. A portal tells no totals, so
    // there the counts are null and the categories keep the order in which they were seeded.
    const { index, films } = await openIndex(
      '',
      titleRows(18, (n) => ({ category_id: n < 4 ? 1 : n < 10 ? 2 : 3 })),
      { hasFilmData: false, hasPages },
    );
    await films.seedCategories(categoriesOf('ACTION', 'DRAMA', 'NETFLIX'), null as never);
    await index.ensureKindIndexed('movie');
    const hub = index.hubOf('movie');
    const ofCategories = hub.rows.filter((row): row is EntryRow => row.id === 'listCategory');
    expect(
      ofCategories
        .map(({ category, total }) => `${category!.label} ${total}`)
        .filter((row) => !row.startsWith('Netflix')),
    ).toEqual(rows);
    expect(hub.rows.find(({ id }) => id === 'platforms')).toMatchObject({ tiles: [{ count: onNetflix }] });
    expect(index.platformPage('netflix', 'movie')).toMatchObject({ count: onNetflix });
  },
);

it('builds the series hub with new episodes and two rows of gems', async () => {
  // Whole seconds since 1970, as text.
  const daysAgo = (days: number) => String(Math.floor(Date.now() / 1000 - days * 86_400));
  const { index } = await openIndex(
    documentOf(
      listed('netflix', range(1, 9)),
      listed('max', range(1, 8)),
      listed('apple', range(10, 15), { l: 'ko' }),
    ),
    [],
    { shows: seriesOf(...titleRows(15, (n) => ({ last_modified: daysAgo(15.5 - n) }))) },
  );
  await index.ensureKindIndexed('series');
  const hub = index.hubOf('series');
  expect(hub.rows.map((row) => [row.id, (row as EntryRow).platform].join(' ').trim())).toEqual([
    'platforms',
    'top10',
    'newEpisodes',
    'gems apple',
    'gems max',
    'korean',
  ]);
  // Title n changed 15.5 - n days ago: title 9 is 6.5 days old and title 8 is 7.5. The row thus
  // ends at a week, and the half days keep each title well away from that limit while the test
  // runs.
  expect(idsOf(rowOf(hub, 'newEpisodes'))).toEqual(range(9, 15).reverse());
});

it('reads a wrapped document, skips broken items, and takes empty platforms for no catalogue', () => {
  // The first item has no title and the second is no object, so both are dropped. In the third,
  // 2.5 is cut to 2, an original title equal to the title becomes an empty key, and the text
  // 'true' does not count as true.
  const items = [{ id: '1' }, 'x', { id: 2.5, t: 'Up', ot: 'Up', mini: 'true' }];
  const catalogue = parsePlatformCatalogue(JSON.stringify({ data: { platforms: [{ id: 'max', items }] } }));
  expect(catalogue?.platforms.get('max')).toMatchObject([
    { tmdbId: 2, titleKey: 'up', originalTitleKey: '', voteCount: 0, isMiniseries: false },
  ]);
  expect(['<html>', '[]', documentOf(listed('max', []))].map(parsePlatformCatalogue)).toEqual([
    null,
    null,
    null,
  ]);
});

// The last two columns say whether the catalogue is available and how many requests follow the
// first. At 19 hours the stored one is enough, at 21 it is still used but asked for again, and at
// 15 days it is no longer used.
it.each([
  ['19 hours old', 19, 'en', 'p1', true, 0],
  ['21 hours old', 21, 'en', 'p1', true, 1],
  ['15 days old', 15 * 24, 'en', 'p1', false, 1],
  ['in another language', 0, 'fr', 'p1', false, 1],
  ['for another playlist', 0, 'en', 'p2', false, 1],
])(
  'with the backend down and a stored catalogue %s',
  async (_, hours, language, playlist, isShown, requests) => {
    const platform = await createTestPlatform();
    onTestFinished(() => platform.dispose());
    const http = createBackend(documentOf(listed('max', [1])));
    // Each call makes a new instance on the same files, so the second one can know the catalogue
    // only from what the first has stored.
    const open = async (language: string, playlist = 'p1') => {
      const platforms = new CataloguePlatforms('series', {
        http,
        files: platform.files,
        work: inPlaceWork,
        language: () => language,
        playlistId: () => playlist,
      });
      onTestFinished(() => platforms.dispose());
      await platforms.ensureCatalogueLoaded();
      return platforms;
    };
    await open('en');
    // The file exists only after the first instance has loaded. Its name holds the language and
    // the playlist, which is why another language or playlist finds nothing stored.
    await platform.files.touch('cache/catalog_platforms_tv_en_p1.json', Date.now() - hours * 60 * MINUTE_MS);
    http.response.status = 500;
    expect((await open(language, playlist)).catalogue !== null).toBe(isShown);
    expect(http.get).toHaveBeenCalledTimes(1 + requests);
  },
);

it('asks again for the platform catalogue while somebody watches, every 30 minutes in the end', async () => {
  // The clock starts at 0, so dividing by MINUTE_MS gives the minutes since the start.
  vi.useFakeTimers({ now: 0 });
  const times: number[] = [];
  const { response, get } = createBackend('');
  response.status = 503;
  const http = {
    get() {
      times.push(Date.now() / MINUTE_MS);
      return get();
    },
  };
  const platforms = createPlatforms(http, inPlaceWork);
  await platforms.ensureCatalogueLoaded();
  await platforms.ensureCatalogueLoaded();
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  // The rows keep their place until the second failure.
  expect([times, platforms.isAwaited]).toEqual([[0], true]);
  // The second ensureCatalogueLoaded and a minute without a watcher have led to no request.
  // Attempts resume from here, at minute 1.
  const stop = platforms.watch();
  await vi.advanceTimersByTimeAsync(120 * MINUTE_MS);
  expect(platforms.isAwaited).toBe(false);
  // The next attempt would be due near minute 142. The hour that follows reaches minute 181, so a
  // timer left running would show up in `times`.
  stop();
  await vi.advanceTimersByTimeAsync(60 * MINUTE_MS);
  platforms.dispose();
  // The gaps roughly double, from 13 to 26 and 52, until they stay at 30 minutes: 52, 82, 112.
  expect(times.map(Math.floor)).toEqual([0, 1, 1, 1, 1, 2, 4, 7, 13, 26, 52, 82, 112]);

  // A backend that lacks the call is not waited for.
  response.status = 404;
  const refused = createPlatforms(http, inPlaceWork);
  await refused.ensureCatalogueLoaded();
  expect(refused.isAwaited).toBe(false);
  refused.dispose();
});
