import { expect, it } from 'vitest';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { WatchProgressItem } from '../services/watch_progress_item.ts';
import { findEpisodeProgress, findFilmProgress, nextEpisode, unfinishedTitles } from './title_progress.ts';

const [movie] = groupRows(
  'movie',
  ['4K', 'FHD'].map((quality, at) => ({ stream_id: at + 1, name: `Arena ${quality}`, tmdb: 5 })),
);
const [series] = groupRows(
  'series',
  ['HD', '4K'].map((quality, at) => ({ series_id: at + 10, name: `Coast ${quality}` })),
);
const film = (fields: Partial<WatchProgressItem>): WatchProgressItem => ({
  streamId: 1,
  mediaType: 'movie',
  title: 'Arena',
  positionMs: 50,
  durationMs: 100,
  updatedAt: 1,
  ...fields,
});
const episode = (streamId: number, fields: Partial<WatchProgressItem>) =>
  film({ mediaType: 'episode', title: 'Coast', streamId, seriesId: 10, seasonNumber: 1, ...fields });
const attic = (id: string) => ({ playlistId: 'attic', id });

it.each<[Partial<WatchProgressItem>, boolean]>([
  [{ streamId: 2 }, true],
  [{ streamId: 99, title: 'Arène', tmdbId: 5 }, true],
  [{ streamId: 1, tmdbId: 6 }, false],
  [{ streamId: 1, title: 'Bridge' }, false],
  [{ streamId: 1, tmdbId: 5, mediaType: 'episode' }, false],
  // The number is another film's in another playlist.
  [{ streamId: 1, elsewhere: attic('1') }, false],
  [{ elsewhere: attic('x7') }, true],
  [{ tmdbId: 5, elsewhere: attic('8') }, true],
])('counts the entry %o as progress of the film: %s', (fields, isFound) => {
  expect(findFilmProgress([film(fields)], movie!, attic('x7')) !== null).toBe(isFound);
});

it('finds an episode by its number in any version, and by its id when it has none', () => {
  const items = [
    episode(7, { seriesId: 11, episodeNumber: 2 }),
    episode(8, {}),
    episode(9, { episodeNumber: 2, seasonNumber: 2 }),
  ];
  const find = (season: number, episodeNum: number, id: string) =>
    findEpisodeProgress(items, series!, { season, episodeNum, id })?.streamId;
  expect([find(1, 2, '1'), find(2, 2, '1'), find(1, 3, '8'), find(1, 3, '7')]).toEqual([7, 9, 8, undefined]);
});

it('lists each unfinished title once', () => {
  const done = { positionMs: 95 };
  const items = [
    film({ streamId: 1, ...done }),
    film({ streamId: 2 }),
    episode(3, { tmdbId: 8 }),
    episode(4, { tmdbId: 8, seriesId: 11 }),
    episode(5, { seriesId: 12, title: 'Fjord', ...done }),
    episode(6, { seriesId: 12, title: 'Fjord' }),
    episode(7, { seriesId: 12, title: 'Fjord' }),
    film({ streamId: 8, tmdbId: 50, title: 'Bridge' }),
    film({ streamId: 9, tmdbId: 60, title: 'Canal' }),
    film({ streamId: 11, tmdbId: 60, title: 'El canal' }),
    film({ streamId: 12, title: 'Canal' }),
    film({ streamId: 13, tmdbId: 61, title: 'Canal' }),
    film({ tmdbId: 50, elsewhere: attic('1'), updatedAt: 2, ...done }),
    film({ elsewhere: attic('2') }),
    // Another version of series 12, and another series without a TMDB id.
    episode(9, { seriesId: 13, title: 'Fjord' }),
    episode(10, { seriesId: 14, title: 'Delta' }),
  ];
  expect(unfinishedTitles(items).map(({ streamId }) => streamId)).toEqual([2, 3, 6, 9, 13, 10]);
});

const EPISODES = [1, 2, 3, 4].map((episodeNum) => ({ season: 1, episodeNum, id: String(100 + episodeNum) }));
const MINUTE = 60_000;
/** Episode and minute of 50, newest first. */
const watched = (...entries: [episodeNumber: number, minute: number][]) =>
  entries.map(([episodeNumber, minute], at) =>
    episode(100 + episodeNumber, {
      episodeNumber,
      // Real videos do not end at a whole minute.
      durationMs: 50 * MINUTE + 480,
      positionMs: minute * MINUTE,
      updatedAt: 1000 - at,
    }),
  );
const marked = (episodeNumber: number) =>
  episode(100 + episodeNumber, { episodeNumber, durationMs: 45 * MINUTE, positionMs: 45 * MINUTE });

it.each<[string, WatchProgressItem[], [episode: number, minute: number] | null, card: number | null]>([
  ['nothing watched', [], null, null],
  ['half watched', watched([2, 20], [1, 50]), [2, 20], 102],
  ['seen, before the backend has added the next', watched([2, 50], [1, 50]), [3, 0], null],
  ['the last one seen', watched([4, 50]), null, null],
  ['the next one half watched before', watched([1, 50], [2, 25]), [2, 25], 102],
  ['one given up long ago', watched([3, 50], [1, 12]), [4, 0], null],
  ['a second viewing', watched([1, 50], [4, 50], [3, 50], [2, 50]), [2, 0], null],
  ['marked as seen up to 3', [marked(3), marked(2), marked(1)], [4, 0], null],
  ['an earlier one marked as seen', [marked(1), ...watched([3, 20])], [3, 20], 103],
  ['a later one marked as seen', [marked(3), ...watched([1, 20])], [4, 0], null],
  ['an entry without a number', [episode(102, { positionMs: 95 })], [3, 0], null],
])('goes on with a series: %s', (_, items, next, card) => {
  const found = nextEpisode(items, series!, EPISODES);
  expect(found && [found.episodeNum, found.positionMs / MINUTE]).toEqual(next);
  expect(unfinishedTitles(items)[0]?.streamId ?? null).toBe(card);
});
