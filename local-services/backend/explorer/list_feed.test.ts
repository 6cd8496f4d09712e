/*
 * Checks the home page built for playlists that have no film data, in some tests through the HTTP
 * API and in others by calling the builder directly. The API tests add a playlist to a fresh
 * account and read GET /explorer/all; several then change or refuse the provider's lists and look
 * at what the home keeps. The builder tests fill OwnTitles by hand, apply the hidden categories
 * with shownTo() and pass the resulting highlights to buildListFeed. Where time matters only Date
 * is faked, so that network calls and vi.waitFor go on in real time.
 */
import { Hono } from 'hono';
import { expect, it, onTestFinished, vi } from 'vitest';
import { SAME_TITLES } from '#text/testing/same_titles.ts';
import { startServices } from '../../index.ts';
import { listen } from '../../listen.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, openTestAccount } from '../../testing.ts';
import type { Household } from '../household.ts';
import type { Playlist } from '../playlists.ts';
import { HeroFacts } from './hero_facts.ts';
import { buildListFeed } from './list_feed.ts';
import { OwnTitles } from './own_titles.ts';
import { portalTitles } from './portal_titles.ts';

// biome-ignore lint/suspicious/noExplicitAny: tests look into responses of all forms
type Json = any;

/**
 * Four films are the fewest that make a collection, so the action one just appears.
 */
const ACTION = ['Heat (1995)', 'Logan (2017)', 'Tenet (2020)', 'John Wick (2014)'];
/**
 * The position gives the stream id, counted from 1: Sinners is 8 and its 4K row 9. The facts
 * overwrite the defaults that startOwnProvider sets, such as the picture that Conclave loses. The
 * M3U test uses only the name and the category.
 */
const FILMS: [name: string, category: string, facts?: object][] = [
  ...ACTION.map((name): [string, string] => [name, 'EN | ACTION']),
  ['Dune (2021)', 'EN | SCI-FI', { rating: '8.1' }],
  ['Dune (2021) 4K', '4K', { rating: '8.1' }],
  ['Anora (2024)', 'NEW', { added: '1700000300' }],
  ['Sinners (2025)', 'NEW', { added: '1700000200' }],
  ['Sinners (2025) 4K', '4K', { added: '1700000100' }],
  ['Conclave (2024)', 'NEW', { added: '1700000300', stream_icon: '' }],
  ['Hot Nights (2025)', 'XXX', { added: '1700000400', rating: '9' }],
];

/** An Xtream server without TMDB ids, whose answers the test can replace. */
async function startOwnProvider() {
  const categories = [...new Set(FILMS.map(([, category]) => category))];
  // Keyed by the action of the request. Tests replace entries while the server runs, which works
  // because each request looks them up anew.
  const lists: Record<string, unknown> = {
    get_vod_categories: [
      ...categories.map((category_name, at) => ({ category_id: `${at}`, category_name })),
      // Its films have moved to the one of that name.
      { category_id: '99', category_name: 'EN | ACTION HD' },
    ],
    get_vod_streams: FILMS.map(([name, category, facts], at) => ({
      stream_id: at + 1,
      name,
      category_id: `${categories.indexOf(category)}`,
      added: '1600000000',
      stream_icon: `http://p/${at + 1}.jpg`,
      ...facts,
    })),
    get_series_categories: [],
    get_series: [
      { series_id: 7, name: 'Dark (2017)', cover: 'http://p/dark.jpg', last_modified: '1700000500' },
    ],
    get_live_streams: [{ stream_id: 1, name: 'One' }],
    get_vod_info: { info: { plot: 'A night.', backdrop_path: ['http://p/wide.jpg'], duration_secs: 6000 } },
  };
  const asked: string[] = [];
  const refused = new Set<string>();
  const server = await listen(
    new Hono().get('/player_api.php', ({ req, json, text }) => {
      const action = req.query('action') ?? '';
      // Recorded before the refusal, so that refused requests count, too.
      asked.push(action);
      if (refused.has(action)) return text('Forbidden', 403);
      return json((lists[action] ?? { user_info: { auth: 1, status: 'Active' } }) as object);
    }),
  );
  onTestFinished(() => server.close());
  return { address: server.address, lists, asked, refused };
}

async function openHome(playlist: object) {
  const services = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false, tokenSeconds: 86_400 },
  });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const playlistId = await addTestPlaylist(call, { name: 'Own', ...playlist });
  const feed = async (language = 'en-GB'): Promise<Json> =>
    (await call('GET /explorer/all', undefined, { 'Accept-Language': language })).data;
  return { call, playlistId, feed };
}
const names = (titles: Json[]) => titles.map(({ title }) => title);

it('makes the home of an own account from one reading of its lists', async () => {
  const { address, asked } = await startOwnProvider();
  const { call, feed, playlistId } = await openHome({
    type: 'XTREAM',
    url: address,
    username: 'own',
    password: 'own',
  });
  const { heroes, trending, lists, isPartial } = await feed();
  expect(isPartial).toBe(false);
  // Sinners (2025) comes before Anora (2024) although Anora was added later, and the series takes
  // the second place.
  expect(names(heroes).slice(0, 3)).toEqual(['Sinners', 'Dark', 'Anora']);
  // Stream 8 is the plain row of Sinners, not the 4K one. The plot, the wide picture and the 6000
  // seconds, which make 100 minutes, come from get_vod_info.
  expect(heroes[0]).toMatchObject({
    themeLabel: 'New in your playlist',
    streamId: '8',
    playlistId,
    description: 'A night.',
    backdropUrl: 'http://p/wide.jpg',
    runtimeMinutes: 100,
  });
  // The item routes take a bare number for a TMDB id or a stream id, so a listed title must not
  // have one as its id.
  expect(Number(heroes[0].id)).toBeNaN();
  const shown = [...heroes, ...trending];
  expect(new Set(names(shown)).size).toBe(shown.length);
  expect(names(shown)).not.toContain('Hot Nights');
  expect(names(shown).at(-1)).toBe('Conclave'); // it has no picture
  expect(lists.map(({ id, items }: Json) => [id, items.length])).toEqual([['action', 4]]);
  expect((await feed('fr-FR')).heroes[0].themeLabel).toBe('Nouveau dans votre playlist');

  // The counts are of rows, not of titles: all 11 films, with the 4K rows and the one for adults.
  // They may arrive after the feed, hence the waiting.
  await vi.waitFor(async () =>
    expect((await call(`GET /playlists/${playlistId}`)).data).toMatchObject({
      channelCount: 1,
      movieCount: FILMS.length,
      seriesCount: 1,
    }),
  );
  const profileId = (await call('GET /profiles')).data[0].id;
  // No film is filed under 99; the action films carry id 0. They must disappear all the same, so
  // the category's name has to count besides its id.
  const hidden = { playlistId, kind: 'movies', categoryIds: ['99'] };
  await call(`PUT /profiles/${profileId}/hidden-categories`, hidden);
  const left = await feed();
  expect(names([...left.heroes, ...left.trending]).sort()).toEqual([
    'Anora',
    'Conclave',
    'Dark',
    'Dune',
    'Sinners',
  ]);

  // The $ leaves out get_series_categories. Each list is read once for all the feeds above.
  const listings = asked.filter((action) => /streams|get_series$/.test(action));
  expect(listings.sort()).toEqual(['get_live_streams', 'get_series', 'get_vod_streams']);
});

/**
 * Serves the films as an M3U file. Every entry gets a picture, while dates and ratings are
 * dropped, so only names and groups are left to rank by.
 */
async function openM3uHome(films: readonly [name: string, group: string, ...unknown[]][]) {
  const entries = films.map(
    ([name, group], at) =>
      `#EXTINF:-1 tvg-logo="http://p/${at}.jpg" group-title="${group}",${name}\nhttp://h/movie/u/p/${at + 1}.mkv\n`,
  );
  const list = `#EXTM3U\n${entries.join('')}`;
  const server = await listen(new Hono().get('/list', ({ text }) => text(list)));
  onTestFinished(() => server.close());
  return openHome({ type: 'M3U', url: `${server.address}/list` });
}

it('makes the home of an M3U list from the years in its names', async () => {
  // Without these, the eight other titles would fill no more than the heroes and a part of the
  // featured row.
  const old = Array.from({ length: 30 }, (_, at): [string, string] => [`Old ${at} (1980)`, 'ARCHIVE']);
  const { feed } = await openM3uHome([...FILMS, ...old]);
  const { heroes, trending, newReleases } = await feed();
  // The latest year comes first: 2025, 2024, 2024, 2021, 2020. Conclave can be among them because
  // its entry has a picture here.
  expect(names(heroes)).toEqual(['Sinners', 'Anora', 'Conclave', 'Dune', 'Tenet']);
  expect(names(trending).slice(0, 4)).toEqual(['Logan', 'John Wick', 'Heat', 'Old 0']);
  const shown = names([...heroes, ...trending, ...newReleases]);
  // 38 titles are left once the double rows and the film for adults are gone: 5 heroes, 20
  // featured and these 13.
  expect([newReleases.length, new Set(shown).size]).toEqual([13, shown.length]);
});

it('takes the home of a portal from the device that uses it, for each profile', async () => {
  const { call, feed, playlistId } = await openHome({
    type: 'MAC_PORTAL',
    url: 'http://127.0.0.1:9/c/',
    macAddress: '00:1A:79:00:00:09',
  });
  // What a device has found on the portal; it is posted to the server, which makes the home from
  // it.
  const items = [
    { type: 'movie', streamId: '5', name: 'Anora (2024)', imageUrl: 'http://p/5.jpg', overview: 'A night.' },
    { type: 'movie', streamId: '6', name: 'Hot Nights (2025)', imageUrl: 'http://p/6.jpg', category: 'XXX' },
    { type: 'series', streamId: '7', name: 'Dark (2017)', imageUrl: 'http://p/7.jpg' },
  ];
  const device = { 'X-Device-Id': 'tv', 'X-Playlist-Id': playlistId };
  expect((await call('GET /explorer/all', undefined, device)).data.isPartial).toBe(true);
  const send = (body: object) => call(`POST /playlists/${playlistId}/newest-titles`, body);
  await send({ items });
  // An empty list must not erase the titles posted before, which the last check finds again.
  await send({ items: [] }); // a busy portal
  const child = { 'X-Profile-Id': (await call('POST /profiles', { name: 'Kim' })).data.id };
  const ofChild = async () => (await call('GET /explorer/all', undefined, child)).data;
  // Titles belong to the profile they were posted for, so the new profile starts with none.
  expect(await ofChild()).toMatchObject({ isPartial: true, heroes: [] });
  await call(`POST /playlists/${playlistId}/newest-titles`, { items: items.slice(2) }, child);
  expect(names((await ofChild()).heroes)).toEqual(['Dark']);
  // toMatchObject compares the length of an array, too, so this also proves that the film for
  // adults is left out.
  expect(await feed()).toMatchObject({
    isPartial: false,
    heroes: [
      { title: 'Anora', description: 'A night.', streamId: '5' },
      { title: 'Dark', type: 'tv' },
    ],
  });
});

it('keeps the home of a portal that an earlier version has stored for all profiles', () => {
  const title = {
    kind: 'movie',
    name: 'Anora (2024)',
    streamId: '5',
    looks: { categories: [], categoryIds: [] },
  };
  // Titles stored under the name without a profile serve as the fallback; a record for the profile
  // itself takes their place once there is one. The two sizes show which was read.
  const stored: Record<string, object[]> = { 'playlist/p1/newest-titles': [title] };
  const household = { get: (name: string) => stored[name] } as unknown as Household;
  expect(portalTitles(household, 'p1', 'kim')?.size).toBe(1);
  stored['playlist/p1/newest-titles/kim'] = [title, { ...title, streamId: '6' }];
  expect(portalTitles(household, 'p1', 'kim')?.size).toBe(2);
});

it('has its titles once the viewer has paid, and keeps them when the provider sends an empty list', async () => {
  const { address, lists } = await startOwnProvider();
  const films = lists.get_vod_streams;
  lists.get_vod_streams = { user_info: { auth: 1, status: 'Expired' } };
  const { call, feed, playlistId } = await openHome({
    type: 'XTREAM',
    url: address,
    username: 'own',
    password: 'own',
  });
  expect(await feed()).toMatchObject({ heroes: [], isPartial: true, isProviderSilent: true });
  expect((await call('GET /explorer/matching-progress')).data.status).toBe('FAILED');

  // Moves the clock 61 seconds on, after which the next feed has the films that the provider now
  // sends.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
  lists.get_vod_streams = films;
  expect((await feed()).heroes).toHaveLength(5);

  // An empty list does not replace one that had films: after the validation both the titles and
  // the count of 11 stay.
  lists.get_vod_streams = [];
  await call(`POST /playlists/${playlistId}/validate`);
  expect((await feed()).heroes).toHaveLength(5);
  expect((await call(`GET /playlists/${playlistId}`)).data.movieCount).toBe(FILMS.length);
});

it("prefers the viewer's language, and films that the provider lists several times", async () => {
  const own = new OwnTitles();
  const add = (name: string, categoryLanguage: string | undefined, rating: number) => {
    const looks = { categories: [], categoryIds: [], rating };
    own.add({ kind: 'movie', name, streamId: name, categoryLanguage, looks });
  };
  add('Intouchables', 'fr', 8);
  add('Ayla', 'tr', 8.5);
  add('Nobody Knows This', 'en', 9);
  // Heat's three rows are one title, and being listed several times lifts it above the film rated
  // 9.
  for (const quality of ['SD', 'HD', '4K']) add(`Heat ${quality}`, 'en', 8);
  add('Dune 4K', undefined, 7.5);
  const highlights = await own.shownTo({ movie: [], tv: [] }).highlights();
  const best = (language: string) =>
    highlights.titles('best', ['movie'], language).map(({ name }) => name.replace(/ (SD|4K)$/, ''));
  // Titles in the viewer's language come first, then those of unknown language, such as Dune, then
  // the others. Among the others Ayla with 8.5 goes before Intouchables with 8.
  expect(best('en')).toEqual(['Heat', 'Nobody Knows This', 'Dune', 'Ayla', 'Intouchables']);
  expect(best('fr')).toEqual(['Intouchables', 'Dune', 'Heat', 'Nobody Knows This', 'Ayla']);
});

/** A hundred new films, each in three categories, and series that name no year, some without a picture. */
function hundredFilms(
  rowsOf: (film: number) => readonly (readonly [streamId: string, categories: string])[],
) {
  const own = new OwnTitles();
  const names = { a: 'FILMS 4K', b: 'ACTION', c: 'COMEDY', x: 'XXX' };
  // Each letter of ids is a category id: "abc" files one row under three categories.
  const add = (kind: 'movie' | 'tv', name: string, streamId: string, ids = '', picture?: string) => {
    const categoryIds = [...ids];
    const categories = categoryIds.map((id) => names[id as keyof typeof names]);
    own.add({ kind, name, streamId, looks: { categories, categoryIds, picture } });
  };
  for (let film = 0; film < 100; film++)
    for (const [streamId, ids] of rowsOf(film))
      add('movie', `Film ${film} (2024)`, streamId, ids, 'http://p/a.jpg');
  // Ten series have pictures, one more than the nine that the heroes and the featured row take;
  // those without one must stay behind them.
  for (let series = 0; series < 20; series++)
    add('tv', `Series ${series}`, `${series} of d`, '', series < 10 ? 'http://p/b.jpg' : undefined);
  return own;
}
const inRowsOfTheirOwn = (film: number) => [...'abc'].map((id) => [`${film} of ${id}`, id] as const);

it.each([
  ['a row for each category', '', inRowsOfTheirOwn],
  ['a row for each category', 'a', inRowsOfTheirOwn],
  ['a row for each category', 'b', inRowsOfTheirOwn],
  ['a row for each category', 'c', inRowsOfTheirOwn],
  ['one row for all categories', 'ab', (film: number) => [[`${film} of abc`, 'abc']] as const],
  // The first ones are for adults, too.
  [
    'a row for adults',
    'a',
    (film: number) =>
      film < 50
        ? ([
            [`${film} of b`, 'b'],
            [`${film} of x`, 'x'],
          ] as const)
        : inRowsOfTheirOwn(film),
  ],
])('has a full home with %s, and "%s" hidden', async (_, hidden, rowsOf) => {
  const highlights = await hundredFilms(rowsOf)
    .shownTo({ movie: [...hidden].map((id) => ({ name: null, ids: [id] })), tv: [] })
    .highlights();
  const playlist = { id: 'p1', type: 'M3U' } as Playlist;
  const { heroes, trending, newReleases } = await buildListFeed(playlist, highlights, new HeroFacts(), 'en');
  const kinds = (titles: readonly Json[]) => titles.map(({ streamId }) => (/d/.test(streamId) ? 's' : 'f'));
  expect(kinds(heroes).join('')).toBe('fsffs');
  // Of the 20 places the 2nd, the 5th and so on up to the 20th go to series, which makes 7, beside
  // the 2 among the heroes.
  expect(kinds(trending).join('')).toBe('fsffsffsffsffsffsffs');
  expect(newReleases).toHaveLength(20);
  const shown = [...heroes, ...trending, ...newReleases!];
  expect(new Set(names(shown)).size).toBe(45);
  // A row is hidden if all of its categories are: with "ab" hidden, "3 of abc" still shows through
  // c. Category x, for adults, counts as hidden in each case.
  const isHidden = ({ streamId = '' }: Json) =>
    [...streamId.split(' ')[2]].every((id) => `${hidden}x`.includes(id));
  expect(shown.filter(isHidden)).toEqual([]);
  // A row under b does not save a film that also has a row for adults.
  if (rowsOf(0).some(([, id]) => id === 'x')) expect(names(shown)).not.toContain('Film 0');
});

// In the expected text a group of digits is one title made of those rows: "1 2" keeps two rows
// apart, "12" joins them.
it.each<(typeof SAME_TITLES)[number]>([
  ...SAME_TITLES,
  ['two countries, no ids', [{ name: 'The Office (US)' }, { name: 'The Office (UK)' }], '1 2', ['series']],
  [
    'a part in two spellings, no ids',
    [{ name: 'Rocky II (1979)' }, { name: 'Rocky 2 (1979)' }],
    '12',
    ['movie'],
  ],
])('shows each title once: %s', async (_, rows, expected, kinds) => {
  // Which row is read first must not decide what counts as the same title.
  for (const order of [rows, rows.toReversed()])
    for (const kind of kinds.map((each) => (each === 'series' ? 'tv' : each))) {
      const own = new OwnTitles();
      const looks = { categories: [], categoryIds: [], picture: 'http://p/a.jpg' };
      // indexOf looks in the original rows, so a row keeps its number in the reversed order.
      for (const row of order)
        own.add({ kind, name: row.name, tmdbId: row.tmdb, streamId: `${rows.indexOf(row) + 1}`, looks });
      const highlights = await own.shownTo({ movie: [], tv: [] }).highlights();
      const playlist = { id: 'p1', type: 'M3U' } as Playlist;
      const feed = await buildListFeed(playlist, highlights, new HeroFacts(), 'en');
      const shown = [...feed.heroes, ...feed.trending, ...feed.newReleases!];
      expect(new Set(names(shown)).size).toBe(shown.length);
      // One entry stands for each title.
      const titles = expected
        .split(' ')
        .map((title) => shown.filter(({ streamId }) => title.includes(streamId!)).length);
      expect(titles).toEqual(titles.map(() => 1));
    }
});

it('shows a title in the language of the viewer, though only its other entry has a picture', async () => {
  const own = new OwnTitles();
  for (const [streamId, name, picture] of [
    ['1', 'EN - Dune: Part Two (2024)'],
    ['2', 'FR - Dune : Deuxième partie (2024)', 'http://p/2.jpg'],
  ] as const)
    own.add({ kind: 'movie', name, streamId, looks: { categories: [], categoryIds: [], picture } });
  const highlights = await own.shownTo({ movie: [], tv: [] }).highlights();
  const { heroes } = await buildListFeed({ type: 'M3U' } as Playlist, highlights, new HeroFacts(), 'en');
  // The English entry gives the name and the stream, the French one only its picture.
  expect(heroes).toMatchObject([{ title: 'Dune: Part Two', streamId: '1', posterUrl: 'http://p/2.jpg' }]);
});

it.each([
  ['get_series', 'get_vod_streams'],
  ['get_vod_streams', 'get_series'],
])('reads the other list once while %s is refused, and both when it comes', async (missing, other) => {
  const { address, asked, refused } = await startOwnProvider();
  refused.add(missing);
  const { call, playlistId, feed } = await openHome({
    type: 'XTREAM',
    url: address,
    username: 'own',
    password: 'own',
  });
  await vi.waitFor(async () =>
    expect((await call(`GET /playlists/${playlistId}/validation-status`)).data.isComplete).toBe(true),
  );
  expect((await call(`GET /playlists/${playlistId}`)).data.lastUpdate).not.toBeNull();
  const start = Date.now();
  vi.useFakeTimers({ toFake: ['Date'] });
  const times = () => [missing, other].map((list) => asked.filter((action) => action === list).length);
  const atFirst = times();
  /** A refused list is asked for under the names of several players. */
  const again = async (minutes: number) => {
    vi.setSystemTime(start + minutes * 60_000);
    expect(await feed()).toMatchObject({ isPartial: false, isProviderSilent: false });
    return times();
  };
  // At 30 and 115 minutes neither list is asked for again; at 125 only the refused one is. The
  // wait before another try thus ends between the last two.
  for (const minutes of [30, 115]) expect(await again(minutes)).toEqual(atFirst);
  await again(125);
  await vi.waitFor(() => expect(times()[0]).toBeGreaterThan(atFirst[0]!));
  expect(times()[1]).toBe(1);
  refused.clear();
  await again(250);
  // Once nothing is refused, the missing list arrives and the other is read a second time. The
  // feed does not wait for this, so the check is repeated.
  await vi.waitFor(async () => expect((await again(251))[1]).toBe(2));
  await vi.waitFor(async () =>
    expect(names((await feed()).heroes)).toEqual(expect.arrayContaining(['Dark', 'Sinners'])),
  );
});

it('keeps the films of a provider that begins to refuse them, beside its new series', async () => {
  const { address, lists, refused } = await startOwnProvider();
  const { feed } = await openHome({ type: 'XTREAM', url: address, username: 'own', password: 'own' });
  const before = names((await feed()).heroes);
  refused.add('get_vod_streams');
  const series = {
    series_id: 8,
    name: 'Shōgun (2024)',
    cover: 'http://p/s.jpg',
    last_modified: '1700000600',
  };
  lists.get_series = [series];
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 13 * 3_600_000 });
  // Thirteen hours later the lists are read again. Only the series changes: Dark gives way to
  // Shōgun, and the films stay although their list is refused now.
  await vi.waitFor(async () =>
    expect(names((await feed()).heroes)).toEqual(before.map((name) => (name === 'Dark' ? 'Shōgun' : name))),
  );
});

it.each([
  ['in order', 'Active', true],
  ['out of date', 'Expired', false],
])(
  'takes two refused lists for an answer only while the account is in order: it is %s',
  async (_, status, isAnswer) => {
    const { address, refused, lists } = await startOwnProvider();
    for (const list of ['get_vod_streams', 'get_series']) refused.add(list);
    // A request without an action looks up this entry, so it sets what the account says of itself.
    lists[''] = { user_info: { auth: 1, status } };
    // Some providers go on serving an account that is out of date.
    if (!isAnswer) lists.get_live_streams = [];
    const { call, playlistId, feed } = await openHome({
      type: 'XTREAM',
      url: address,
      username: 'own',
      password: 'own',
    });
    const get = async (path = '') => (await call(`GET /playlists/${playlistId}${path}`)).data;
    await vi.waitFor(async () => expect((await get('/validation-status')).isComplete).toBe(true));
    // Refusals from an active account count as its answer, which finishes the home; from an
    // expired one they leave it partial and without a lastUpdate.
    expect((await get()).lastUpdate !== null).toBe(isAnswer);
    expect((await feed()).isPartial).toBe(!isAnswer);
  },
);
