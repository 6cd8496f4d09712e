/*
 * Checks which card a film or series gets under "Continue watching", where it goes on, and which
 * series count as caught up. Builders make saved entries and known episodes by one numbering
 * scheme, so an entry and its episode share a stream id. Lists go in newest first, because the
 * rules take the first match as the latest; `inTime` gives times that agree with that order. The
 * long table runs `nextEpisode` and `continueWatching` on the same entries, so that both must name
 * the same episode.
 */
import { expect, it } from 'vitest';
import { type EpisodeNumber, followingEpisode, type KnownEpisodes } from '#features/catalogue';
import type { UpcomingEpisode, WatchProgressItem } from '../services/watch_progress_item.ts';
import { continueWatching } from './cards.ts';
import { nextEpisode } from './next_episode.ts';

const MINUTE = 60_000;
const LENGTH = 50 * MINUTE + 480;
/**
 * Series ids of two versions of one series. Stream ids are built on them: S1 E2 is 10102 in this
 * one and 11102 in the other.
 */
const HD = 10;
const UHD = 11;
type Number = readonly [season: number, episodeNum: number];

/**
 * Half watched unless `fields` says otherwise. The default time of 1 makes films tie, and the
 * stable sort by time then leaves them in the order given.
 */
const film = (streamId: number, fields: Partial<WatchProgressItem> = {}): WatchProgressItem => ({
  streamId,
  mediaType: 'movie',
  title: 'Arena',
  positionMs: 50,
  durationMs: 100,
  updatedAt: 1,
  ...fields,
});

/** An entry of a series whose streams are numbered by version, season and episode. */
const at = (
  [seasonNumber, episodeNumber]: Number,
  minute: number,
  fields: Partial<WatchProgressItem> = {},
): WatchProgressItem => ({
  streamId: (fields.seriesId ?? HD) * 1000 + seasonNumber * 100 + episodeNumber,
  mediaType: 'episode',
  title: 'Coast',
  seriesId: HD,
  seasonNumber,
  episodeNumber,
  positionMs: minute === 50 ? LENGTH - 1000 : minute * MINUTE,
  durationMs: LENGTH,
  updatedAt: 0,
  card: 'open',
  ...fields,
});
/**
 * Minute 50 is a marker, not a position: `at` turns it into 1000 ms before the end, 2,999,480 of
 * 3,000,480 ms. An episode thus has to count as seen without its position reaching the duration.
 */
const seen = (number: Number, fields?: Partial<WatchProgressItem>) => at(number, 50, fields);
/**
 * Like a row that a backend adds and nobody has played. It has to drop the 'open' that `at` sets,
 * and its position of 0 makes `isOpen` pass over it when looking for the viewer's note.
 */
const added = (number: Number, fields?: Partial<WatchProgressItem>) =>
  at(number, 0, { card: undefined, ...fields });
/**
 * Here the position equals the duration, 45 of 45 minutes, as opposed to stopping just short of
 * the end.
 */
const marked = (number: Number) => at(number, 45, { durationMs: 45 * MINUTE });
/** Gives a list its times, newest first. */
const inTime = (entries: WatchProgressItem[]) =>
  entries.map((entry, index) => ({ ...entry, updatedAt: entry.updatedAt || 1000 - index }));

/**
 * The ids follow the same sum as in `at`, so S1 E2 of series 10 has the id "10102". A null
 * `arrivedAt` marks an episode that was there from the start.
 */
const season = (number: number, count: number, seriesId = HD, arrivedAt: number | null = null) =>
  Array.from({ length: count }, (_, index) => ({
    season: number,
    episodeNum: index + 1,
    id: String(seriesId * 1000 + number * 100 + index + 1),
    containerExtension: 'mkv',
    seriesId,
    arrivedAt,
  }));
/**
 * Seasons have to be passed in playing order, since `last` is simply the final element. Without
 * seasons, both ends are null.
 */
const known = (...seasons: ReturnType<typeof season>[]): KnownEpisodes => {
  const episodes = seasons.flat();
  const last = (found: EpisodeNumber | undefined) => found ?? null;
  return {
    episodes,
    last: last(episodes.at(-1)),
    lastAtFirst: last(episodes.findLast(({ arrivedAt }) => arrivedAt === null)),
  };
};
const SERIES = known(season(0, 2), season(1, 4), season(2, 3));
const SPECIALS_ONLY = known(season(0, 2));

/**
 * The same episodes are returned for whatever title is asked about, so lists with several series
 * should pass `known()`.
 */
const cards = (items: WatchProgressItem[], episodes = SERIES) =>
  continueWatching(items, [], { isListed: () => true, episodesOf: () => episodes }).cards.map(
    ({ item }) => item,
  );

// A row without a fourth value plays against SERIES. In "saved under another number", SERIES has
// no S1 E5, but stream 10201 is its S2 E1, so S2 E2 is next. In "another playlist", the entry from
// elsewhere moves the series on to S1 E3, while the card itself is built on the local entry; the
// shared TMDB id is what joins the two.
it.each<[string, WatchProgressItem[], next: [...Number, minute: number] | null, KnownEpisodes?]>([
  ['nothing watched', [], null],
  ['half watched', [at([1, 2], 20), seen([1, 1])], [1, 2, 20]],
  ['seen, and nobody has added the next', [seen([1, 2])], [1, 3, 0]],
  ['the end of a season', [seen([1, 4])], [2, 1, 0]],
  ['the last one seen', [seen([2, 3])], null],
  ['the next one half watched before', [seen([1, 1]), at([1, 2], 25)], [1, 2, 25]],
  ['one given up long ago', [seen([1, 3]), at([1, 1], 12)], [1, 4, 0]],
  ['a second viewing', [seen([1, 1]), seen([1, 4]), seen([1, 3]), seen([1, 2])], [1, 2, 0]],
  ['marked as seen up to 3', [marked([1, 3]), marked([1, 2]), marked([1, 1])], [1, 4, 0]],
  ['an earlier one marked as seen', [marked([1, 1]), at([1, 3], 20)], [1, 3, 20]],
  ['a later one marked as seen', [marked([1, 3]), at([1, 1], 20)], [1, 4, 0]],
  ['saved under another number', [seen([1, 5], { streamId: 10_201 })], [2, 2, 0]],
  ['a special in between', [seen([0, 1]), at([2, 1], 20)], [2, 1, 20]],
  ['what followed that special', [added([1, 1]), seen([0, 2]), at([2, 1], 20)], [2, 1, 20]],
  ['a special half watched', [at([0, 1], 20), at([2, 1], 20)], [0, 1, 20]],
  ['only a special seen', [seen([0, 1])], null],
  ['a series of specials', [seen([0, 1])], [0, 2, 0], SPECIALS_ONLY],
  [
    'the place in another version',
    [added([1, 2]), seen([1, 1]), at([1, 2], 30, { seriesId: UHD })],
    [1, 2, 30],
  ],
  ['an episode that only the backend knows', [added([2, 4]), seen([2, 3])], [2, 4, 0]],
  ['a new device', [added([1, 3])], [1, 3, 0], known()],
  [
    'another playlist',
    [seen([1, 2], { tmdbId: 8, elsewhere: { playlistId: 'attic', id: '7' } }), seen([1, 1], { tmdbId: 8 })],
    [1, 3, 0],
  ],
])('names one episode for card, button and focus: %s', (_, entries, next, episodes = SERIES) => {
  const items = inTime(entries);
  const found = nextEpisode(items, episodes.episodes);
  // Keeps null as null, so that a missing result is compared with the null of the table instead of
  // failing on a property.
  expect(found && [found.season, found.episodeNum, found.positionMs / MINUTE]).toEqual(next);
  const shown = cards(items, episodes).map((card) => [
    card.seasonNumber,
    card.episodeNumber,
    card.positionMs / MINUTE,
  ]);
  // Comparing the whole list also proves that there is no second card for the same series.
  expect(shown).toEqual(next ? [next] : []);
});

// Playing on crosses from S1 E4 to S2 E1, but specials stay among themselves: after S0 E2 comes
// null, not S1 E1.
it.each<[Number, Number | null]>([
  [
    [1, 4],
    [2, 1],
  ],
  [[2, 3], null],
  [
    [0, 1],
    [0, 2],
  ],
  [[0, 2], null],
])('plays on after %j with %j', ([seasonNumber, episodeNum], next) => {
  const found = followingEpisode(SERIES.episodes, { season: seasonNumber, episodeNum });
  expect(found && [found.season, found.episodeNum]).toEqual(next);
});

it('is as new as its episode, names it, and plays the version watched last unless another has it', () => {
  const films = Array.from({ length: 11 }, (_, index) =>
    film(index + 1, { title: `Film ${index}`, updatedAt: 2000 }),
  );
  // The entry was saved at 1000 and the films at 2000, so only the arrival of S2 E1 at 3000 can
  // bring the series to the front. That episode exists in the UHD version alone, hence stream 11 *
  // 1000 + 201.
  const newSeason = known(season(1, 4), season(2, 1, UHD, 3000));
  const [first, ...others] = cards([...films, ...inTime([seen([1, 4])])], newSeason);
  expect(first).toMatchObject({ subtitle: 'S2 E1', streamId: 11_201, seriesId: UHD, updatedAt: 3000 });
  expect(others).toHaveLength(11);
});

/** What the card was when the viewer took it away. */
const removed = (last: Number) => ({ card: { season: last[0], episodeNum: last[1] } });
/**
 * S2 E1 arrived later, so `last` is S2 E1 while `lastAtFirst` stays at S1 E4.
 */
const later = known(season(1, 4), season(2, 1, HD, 3000));
// A card that was taken away returns only if the next episode lies after the one in its note. With
// a note of S1 E4, having seen S1 E2 leads to S1 E3 and no card, and having seen S1 E4 leads to S2
// E1 and a card. Entries without a note fall back on `lastAtFirst`, unless one of them is
// unfinished.
it.each<[string, WatchProgressItem[], KnownEpisodes, isShown: boolean]>([
  ['was taken away', [seen([1, 2], removed([1, 4]))], known(season(1, 4)), false],
  [
    'was taken away, and the backend has added a row',
    [added([1, 3]), seen([1, 2], removed([1, 4]))],
    later,
    false,
  ],
  ['was given up, and has a new season', [seen([1, 2], removed([1, 4]))], later, false],
  ['was seen to the end, and has a new season', [seen([1, 4], removed([1, 4]))], later, true],
  [
    'has got back what its list lacked',
    [seen([1, 3], removed([1, 4]))],
    known(season(1, 4, HD, 3000)),
    false,
  ],
  ['was watched again', [seen([1, 3]), seen([1, 2], removed([1, 4]))], known(season(1, 4)), true],
  ['was unfinished before an update', [added([1, 3]), seen([1, 2], { card: undefined })], later, true],
  ['was taken away before an update', [seen([1, 2], { card: undefined })], later, false],
  ['has a new season since an update', [seen([1, 4], { card: undefined })], later, true],
])('decides whether there is a card for a series that %s', (_, entries, episodes, isShown) => {
  expect(cards(inTime(entries), episodes)).toHaveLength(isShown ? 1 : 0);
});

const tile = (title: string, fields: Partial<UpcomingEpisode> = {}): UpcomingEpisode => ({
  eventId: title,
  title,
  updatedAt: 9,
  ...fields,
});
// The last case gives no card, yet S1 E3 is still to be seen. The tile has to go all the same,
// which is why `continueWatching` looks at `next` as well as at the card.
it.each<[string, WatchProgressItem[], isShown: boolean]>([
  ['all has been seen', [seen([2, 3])], true],
  ['nobody has watched it', [], true],
  ['an episode is half watched', [at([2, 3], 20)], false],
  ['its card was taken away, and episodes wait', [seen([1, 2], removed([1, 4]))], false],
])('says whether a series is up to date when %s', (_, entries, isShown) => {
  const parts = { isListed: () => true, episodesOf: () => SERIES };
  // The first tile is joined to the entries called "Coast" by its series id. "Delta" has no
  // entries and must stay in each case.
  const tiles = [tile('Coast HD', { seriesId: HD }), tile('Delta')];
  const { caughtUp } = continueWatching(inTime(entries), tiles, parts);
  expect(caughtUp.map(({ title }) => title)).toEqual(isShown ? ['Coast HD', 'Delta'] : ['Delta']);
});

it('gives a card a key that stays when another version is played, and no other card has', () => {
  // Films never ask for episodes, so an empty list will do.
  const parts = { isListed: () => true, episodesOf: () => known() };
  const [second, third, french] = [
    film(2, { title: 'Rocky II', tmdbId: 5 }),
    film(3, { title: 'Rocky III', tmdbId: 5 }),
    film(1, { title: 'Rocky 2', tmdbId: 5 }),
  ];
  const { cards: before } = continueWatching([second, third], [], parts);
  // The French entry is new and has no former key. It joins "Rocky II" as the same film, and the
  // key comes from that older entry.
  const { cards: after } = continueWatching([french, second, third], [], parts, before);
  // Keys are numbered by a counter that runs on between tests, so they are compared with each
  // other and not with fixed text.
  const keys = before.map(({ item }) => item.cardKey);
  expect(new Set(keys).size).toBe(2);
  expect(after.map(({ item }) => [item.title, item.cardKey])).toEqual([
    ['Rocky 2', keys[0]],
    ['Rocky III', keys[1]],
  ]);
});

it('lists each unfinished title once', () => {
  const attic = (id: string) => ({ playlistId: 'attic', id });
  const episode = (streamId: number, fields: Partial<WatchProgressItem>) =>
    film(streamId, {
      mediaType: 'episode',
      seriesId: HD,
      seasonNumber: 1,
      episodeNumber: streamId,
      ...fields,
    });
  // Film 2 stays although film 1 of the same name is finished, because both were saved at 1 and
  // only a later finish ends a film. Film 8 goes, as the entry from the other playlist with TMDB
  // id 50 was finished at 2. "Canal" without an id joins neither 60 nor 61 and gets its own card.
  const items = [
    film(1, { positionMs: 95 }),
    film(2),
    // Its other version was seen to the end since.
    film(14, { title: 'Lagoon', positionMs: 95, updatedAt: 2 }),
    film(15, { title: 'Lagoon' }),
    episode(3, { tmdbId: 8 }),
    episode(4, { tmdbId: 8, seriesId: UHD }),
    episode(6, { seriesId: 12, title: 'Fjord' }),
    episode(7, { seriesId: 12, title: 'Fjord' }),
    film(8, { tmdbId: 50, title: 'Bridge' }),
    film(9, { tmdbId: 60, title: 'Canal' }),
    film(11, { tmdbId: 60, title: 'El canal' }),
    film(12, { title: 'Canal' }),
    film(13, { tmdbId: 61, title: 'Canal' }),
    film(1, { tmdbId: 50, elsewhere: attic('1'), updatedAt: 2, positionMs: 95 }),
    film(1, { elsewhere: attic('2') }),
    // Another version of series 12, and another series without a TMDB id.
    episode(9, { seriesId: 13, title: 'Fjord' }),
    episode(10, { seriesId: 14, title: 'Delta' }),
  ];
  // The 9 is the film "Canal"; episode 9 has gone into the card of episode 6.
  expect(cards(items, known()).map(({ streamId }) => streamId)).toEqual([2, 3, 6, 9, 12, 13, 10]);
});
