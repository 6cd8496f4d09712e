/*
 * Checks how a remembered film or series is found in a playlist, first with `find` in the loaded
 * lists and then with `confirm`, which asks the provider about an id. `openMatcher` builds real
 * stores from the two small lists below and lets their loading, and usually their indexing, finish
 * before the matcher is used. The outcomes are compared as short strings from `summaryOf`. An
 * entry's id is its place in its list, counted from 1, so the order of the rows is part of the
 * expectations.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import type { FilmDetail } from '#provider/catalogue/film_detail.ts';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';
import type { WantedEpisode } from '../details/series_details.ts';
import { FilmStore } from '../stores/film_store.ts';
import { SeriesStore } from '../stores/series_store.ts';
import { createParts, filmsOf, inPlaceWork, seriesOf } from '../testing/title_stores.ts';
import { CatalogueMatcher } from './catalogue_matcher.ts';
import { entryOf, type FoundTitle, type WantedTitle } from './find_title.ts';
import { knownTitle } from './known_title.ts';

/**
 * The category that `openMatcher` hides before the lists load. Only film 4 lies in it.
 */
const HIDDEN = '9';
const home = (id: number) => ({ playlistId: 'home', id: `${id}` });
/**
 * Expected results such as 'film 5' point at places in this list, so a new row belongs at the end.
 * A row there still shifts nothing only while the list stays shorter than 20, the id that has to
 * be free for the series.
 */
const FILMS = [
  { name: 'FR - Dune (1984)' },
  { name: 'Arena', tmdb: 5 },
  { name: 'Supernatural Tales' },
  { name: 'Canal (1957)', category_id: HIDDEN },
  { name: 'F9 The Fast Saga (2021)' },
  { name: 'Alien 3 (1992)' },
  { name: 'Saga: Part One (2022)' },
  { name: 'Saga: The Return (2022)' },
  { name: 'It Comes at Night (2017)' },
  { name: 'Le Parrain (1972)' },
  { name: 'Coast: Part One (2021)' },
  { name: 'EN - The Lake', tmdb: 7 },
  { name: 'FR - Le lac', tmdb: 7 },
];
/**
 * The fillers put Fargo at id 20. There are only 13 films, so that id finds nothing among them and
 * the search can go on to the series.
 */
const SERIES = [
  ...Array.from({ length: 19 }, (_, i) => ({ name: `Serial no${i}x` })),
  { name: 'Fargo', tmdb: 60622, releaseDate: '2014-04-15' },
];

type Playlist = 'complete' | 'portal' | 'capped' | 'indexing';

async function openMatcher(playlist: Playlist) {
  // 'portal' and 'capped' stand for lists that may lack titles, so a failed search ends as
  // 'unsure' instead of 'missing'. The work of 'indexing' never settles, which keeps its list in
  // the state before names can be searched.
  const options = {
    portal: { fetchPage: async () => null },
    capped: { itemLimit: 1 },
    complete: {},
    indexing: { work: { run: () => new Promise<never>(() => {}) } },
  }[playlist];
  // Short lists are indexed at once.
  const others =
    playlist === 'indexing' ? Array.from({ length: 1000 }, (_, i) => ({ name: `Film n${i}` })) : [];
  const films = createParts<'movie'>(filmsOf(...FILMS, ...others), options as object);
  const series = createParts<'series'>(seriesOf(...SERIES), options as object);
  films.hidden.hide(HIDDEN);
  const [vod, shows] = [new FilmStore(films.parts), new SeriesStore(series.parts)];
  await Promise.all([vod.loadItems(), shows.loadItems()]);
  // With 'indexing' this promise would stay pending and the test would hang.
  if (playlist !== 'indexing') await Promise.all([vod.titlesIndexed(), shows.titlesIndexed()]);
  // An item's id counts only if its playlist is the active one, so this has to be the id that
  // `home` uses.
  vi.spyOn(vod, 'activePlaylistId', 'get').mockReturnValue('home');
  const matcher = new CatalogueMatcher(vod, shows, inPlaceWork, {
    fetchNames: async () => null,
    findCastByName: async () => null,
  });
  // A test can open several matchers, and each registers its own disposal here.
  onTestFinished(() => matcher.dispose());
  return matcher;
}

/**
 * The kind is taken from the entry, not from what was wanted, so a film that was found among the
 * series shows up as 'series 20'.
 */
function summaryOf(found: FoundTitle) {
  if (found.status === 'listed')
    return `${found.entry.kind === 'series' ? 'series' : 'film'} ${found.entry.id}`;
  return found.status === 'unsure' && found.id ? `unsure ${found.id}` : found.status;
}

/**
 * The place of an id gives the episode number: `seasonOf(811, 812)` makes 812 the second episode
 * of season 1.
 */
const seasonOf = (...ids: number[]) =>
  new Map([
    [1, ids.map((id, at) => ({ id: `${id}`, season: 1, episodeNum: at + 1, duration: '45' }) as EpisodeItem)],
  ]);
const film = (wanted: Partial<WantedTitle>): WantedTitle => ({ kind: 'movie', ...wanted });

// Without a fourth column, all three playlists must give the same result. An id is handed back
// with 'unsure' only if the list holds nothing under it: 77 is beyond the list and gives 'unsure
// 77', while 2 is held by Arena, which is not 'Up', and gives a plain 'unsure'.
it.each<[string, WantedTitle, string, string?]>([
  // By name, year and kind. The last column is for a playlist that is not wholly known.
  ['a film of that year', film({ title: 'Dune', year: 1985 }), 'film 1'],
  ['a remake', film({ title: 'Dune', year: 2021, tmdbId: 438631 }), 'missing', 'unsure'],
  ['a remake of unknown year', film({ title: 'Dune', tmdbId: 438631 }), 'unsure'],
  ['a year in the title', film({ title: 'Dune (2021)' }), 'missing', 'unsure'],
  ['a film with the name of a series', film({ title: 'Fargo', year: 1996 }), 'missing', 'unsure'],
  ['a film with the TMDB id of a series', film({ title: 'Fargo', tmdbId: 60622 }), 'missing', 'unsure'],
  ['a name within another name', film({ title: 'Supernatural', year: 2005 }), 'missing', 'unsure'],
  ['a TMDB id', film({ title: 'L’arène', tmdbId: 5 }), 'film 2'],
  ['an original title', film({ title: 'The Godfather', originalTitle: 'Le parrain', year: 1972 }), 'film 10'],
  // By a part of the name, when year and choice leave no doubt.
  ['a name without its subtitle', film({ title: 'F9', year: 2021 }), 'film 5'],
  ['a raised number', film({ title: 'Alien³', year: 1992 }), 'film 6'],
  ['a name with a subtitle', film({ title: 'Dune: The Movie', year: 1984 }), 'film 1'],
  ['a subtitle of another year', film({ title: 'Coast', year: 2024 }), 'missing', 'unsure'],
  ['either of two subtitles', film({ title: 'Saga', year: 2022 }), 'missing', 'unsure'],
  ['the first word of a name', film({ title: 'It', year: 2017 }), 'missing', 'unsure'],
  // By the id that the playlist had for it.
  ['an id', film({ item: home(3) }), 'film 3'],
  ['an id of that name', film({ item: home(1), title: 'Dune' }), 'film 1'],
  ['an id that has gone to another film', film({ item: home(3), title: 'Arena', tmdbId: 5 }), 'film 2'],
  ['an id of another film', film({ item: home(2), title: 'Up' }), 'missing', 'unsure'],
  ['an id beyond the list', film({ item: home(77), title: 'Up' }), 'missing', 'unsure 77'],
  ['an id of another playlist', film({ item: { playlistId: 'other', id: '3' } }), 'missing', 'unsure'],
  ['a series taken for a film', film({ item: home(20), title: 'Fargo' }), 'series 20'],
  ['a certain kind', film({ item: home(20), title: 'Fargo', sameKindOnly: true }), 'missing', 'unsure 20'],
  ['an id of another kind, without a name', film({ item: home(20) }), 'missing', 'unsure 20'],
  // Of one film in two languages, the viewer has French.
  ['an item that the backend has chosen', film({ item: home(12), title: 'The Lake', tmdbId: 7 }), 'film 13'],
  ['an own item', film({ item: home(12), title: 'The Lake', tmdbId: 7, isOwn: true }), 'film 12'],
  // Hidden categories.
  ['a hidden film', film({ title: 'Canal', year: 1957 }), 'missing', 'unsure'],
  ['a hidden film by its id', film({ item: home(4), title: 'Canal' }), 'missing', 'unsure'],
  ['a hidden film of the viewer', film({ title: 'Canal', year: 1957, isOwn: true }), 'film 4'],
])('finds %s', async (_, wanted, inCompleteList, inPartOfList = inCompleteList) => {
  for (const playlist of ['complete', 'portal', 'capped'] as const) {
    const matcher = await openMatcher(playlist);
    const expected = playlist === 'complete' ? inCompleteList : inPartOfList;
    // The playlist's name is compared along with the result, so that a failure tells which of the
    // three it was.
    expect([playlist, summaryOf(matcher.find(wanted))]).toEqual([playlist, expected]);
  }
});

it('finds a known title by its listed name when it is shown under another one', async () => {
  const matcher = await openMatcher('complete');
  const { item, ...title } = knownTitle(matcher.films.items[0]!, 'home');
  expect(title).toMatchObject({ kind: 'movie', tmdbId: null, title: 'Dune', listedName: 'Dune', year: 1984 });
  // The first round has no id to go by, only the listed name and the year. The second adds the id.
  for (const wanted of [title, { ...title, item }])
    expect(summaryOf(matcher.find({ ...wanted, title: 'Der Wüstenplanet' }))).toBe('film 1');
});

// The year matters here. With a TMDB id but no year, a match by name alone would be 'unsure', as
// for the remake of unknown year above.
it('gives an entry the TMDB id that it lacks', async () => {
  const matcher = await openMatcher('complete');
  const found = matcher.find(film({ title: 'Dune', year: 1984, tmdbId: 841 }));
  expect(entryOf(found)).toMatchObject({ id: 1, tmdbId: 841 });
});

it('knows only ids while the list is still being indexed', async () => {
  const matcher = await openMatcher('indexing');
  // Of these four, only the first needs the index of names. The list has 1013 films, so 7777 is
  // not among them and remains an id to confirm.
  const found = [{ title: 'Dune', year: 1984 }, { tmdbId: 5 }, { item: home(3) }, { item: home(7777) }];
  expect(found.map((wanted) => summaryOf(matcher.find(film(wanted))))).toEqual([
    'unsure',
    'film 2',
    'film 3',
    'unsure 7777',
  ]);
});

/**
 * 5760 seconds are 96 minutes. The 5,700,000 ms wanted below are 95 and agree with that, while
 * 9,000,000 ms are 150 and do not, which is no obstacle when the name fits.
 */
const UP = { name: 'Up', durationSecs: 5760, releaseDate: '2009-05-29' };

it.each<[Partial<FilmDetail>[], Partial<WantedTitle>, string]>([
  [[{ name: 'Up' }], { title: 'Up' }, 'film 77'],
  [[{ name: 'Up' }], { title: 'Là-haut', originalTitle: 'Up' }, 'film 77'],
  [[{ name: 'Up' }], { title: 'Arena' }, 'missing'],
  [[{ name: 'Up', tmdbId: 14160 }], { title: 'Up', tmdbId: 5 }, 'missing'],
  // Many films are about as long, so the year has to be the same, too.
  [[UP], { title: 'Là-haut', durationMs: 5_700_000, year: 2009 }, 'film 77'],
  [[UP], { title: 'Là-haut', durationMs: 5_700_000, year: 2010 }, 'missing'],
  [[UP], { title: 'Là-haut', durationMs: 5_700_000 }, 'missing'],
  [[UP], { title: 'Up', durationMs: 9_000_000 }, 'film 77'],
  [[], { title: 'Up' }, 'unsure 77'],
])('compares what the provider says, %j, with %j', async (details, wanted, expected) => {
  const matcher = await openMatcher('portal');
  // Details arrive one after another, so a row can hold several answers, each fuller than the
  // last.
  vi.spyOn(matcher.films, 'details').mockImplementation(async function* () {
    yield* details as FilmDetail[];
  });
  const found = await matcher.confirm(77, film(wanted));
  expect(summaryOf(found)).toBe(expected);
});

const EPISODE = { episodeId: 812, season: 1, episodeNumber: 2 };
/**
 * The year is the one that is wanted, but the name is not, so an episode has to prove the series.
 */
const COAST = { name: 'La Côte', releaseDate: '2019-10-01' };

// In the second row the first answer has no episodes and another name, so reading has to go on to
// the next. In the fifth the episode's id fits, but without a date there is no year to support it.
it.each<[Partial<SeriesDetail>[], WantedEpisode, string]>([
  [[{ name: 'La Côte' }], EPISODE, 'missing'],
  [[COAST, { ...COAST, episodesBySeason: seasonOf(811, 812) }], EPISODE, 'series 77'],
  // The same number and length.
  [[{ ...COAST, episodesBySeason: seasonOf(1, 2) }], EPISODE, 'series 77'],
  [[{ ...COAST, episodesBySeason: seasonOf(1, 2) }], { ...EPISODE, episodeNumber: 3 }, 'missing'],
  [[{ name: 'La Côte', episodesBySeason: seasonOf(811, 812) }], EPISODE, 'missing'],
  // A corrected date.
  [[{ name: 'Coast', releaseDate: '2021-10-01' }], EPISODE, 'series 77'],
])('knows a series of another name, %j, by the episode %j', async (details, episode, expected) => {
  const matcher = await openMatcher('portal');
  vi.spyOn(matcher.series, 'details').mockImplementation(async function* () {
    yield* details as SeriesDetail[];
  });
  // The length is that of the episode, 45 minutes as in `seasonOf`. It decides when only the
  // number of the episode fits and not its id.
  const wanted = { kind: 'series', title: 'Coast', year: 2019, durationMs: 45 * 60_000, episode } as const;
  expect(summaryOf(await matcher.confirm(77, wanted))).toBe(expected);
});
