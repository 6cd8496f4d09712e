/*
 * Checks which progress entries count for a film, for a film known only by title, year and TMDB
 * id, and for an episode. Two small catalogues are grouped from raw rows, and the entry builders
 * supply defaults, so that a case states only the fields that decide its outcome.
 */
import { expect, it } from 'vitest';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { WatchProgressItem } from '../services/watch_progress_item.ts';
import { findEpisodeProgress, findFilmProgress, findUnlistedProgress } from './title_progress.ts';

/**
 * The index makes the stream ids 1 and 2. Both rows share a TMDB id, so an entry saved for either
 * version should lead to this one film.
 */
const [movie] = groupRows(
  'movie',
  ['4K', 'FHD'].map((quality, at) => ({ stream_id: at + 1, name: `Arena ${quality}`, tmdb: 5 })),
);
/**
 * The versions have the series ids 10 and 11 and no TMDB id, which leaves the id and the name to
 * match by.
 */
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
/**
 * Without an `episodeNumber` in `fields`, an entry can only be found by its stream id.
 */
const episode = (streamId: number, fields: Partial<WatchProgressItem>) =>
  film({ mediaType: 'episode', title: 'Coast', streamId, seriesId: 10, seasonNumber: 1, ...fields });
const attic = (id: string) => ({ playlistId: 'attic', id });

it.each<[Partial<WatchProgressItem>, boolean]>([
  [{ streamId: 2 }, true],
  [{ streamId: 99, title: 'Arène', tmdbId: 5 }, true],
  // A list without ids has copies, too.
  [{ streamId: 99 }, true],
  [{ streamId: 1, tmdbId: 6 }, false],
  // Providers give sequels one id.
  [{ streamId: 99, title: 'Arena 2', tmdbId: 5 }, false],
  [{ streamId: 1, title: 'Bridge' }, false],
  [{ streamId: 1, tmdbId: 5, mediaType: 'episode' }, false],
  // The number is another film's in another playlist.
  [{ streamId: 1, elsewhere: attic('1') }, false],
  [{ elsewhere: attic('x7') }, true],
  [{ tmdbId: 5, elsewhere: attic('8') }, true],
])('counts the entry %o as progress of the film: %s', (fields, isFound) => {
  // The version `x7` is passed each time, so an entry saved for exactly that item counts even
  // though its number is ignored.
  expect(findFilmProgress([film(fields)], movie!, attic('x7')) !== null).toBe(isFound);
});

it.each<[Partial<WatchProgressItem>, boolean]>([
  [{}, true],
  [{ title: 'Arène', tmdbId: 5 }, true],
  [{ year: 1998 }, false],
  [{ title: 'Arena 2', tmdbId: 5 }, false],
  [{ mediaType: 'episode' }, false],
])("counts the entry %o for an actor's film that the loaded list lacks: %s", (fields, isFound) => {
  const credit = { title: 'Arena', tmdbId: 5, year: 2019 };
  expect(findUnlistedProgress([film(fields)], credit) !== null).toBe(isFound);
});

it('finds an episode by its number in any version, and by its id when it has none', () => {
  const items = [
    // The backend has added it after the first one was seen.
    episode(6, { episodeNumber: 2, positionMs: 0 }),
    episode(7, { seriesId: 11, episodeNumber: 2 }),
    episode(8, {}),
    episode(9, { episodeNumber: 2, seasonNumber: 2 }),
  ];
  const find = (season: number, episodeNum: number, id: string) =>
    findEpisodeProgress(items, series!, { season, episodeNum, id })?.streamId;
  // Entry 6 is passed over for 7 because its position is 0. Entry 7 is not found by its stream id,
  // since it has a number and that is episode 2, not 3.
  expect([find(1, 2, '1'), find(2, 2, '1'), find(1, 3, '8'), find(1, 3, '7')]).toEqual([7, 9, 8, undefined]);
});
