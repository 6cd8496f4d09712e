/*
 * Checks that saved entries are grouped by the film or series they belong to, and that a listed
 * title finds its own progress. `watch` turns playlist rows into titles and then into one saved
 * entry per version, whose stream id leads back to its row. The shared table of titles runs
 * through both `groupByTitle` and `progressOf`; the later tests deal with years and episode
 * numbers.
 */
import { expect, it } from 'vitest';
import { itemYear, nameOfTitle } from '#features/catalogue';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import { SAME_TITLES } from '#text/testing/same_titles.ts';
import type { WatchProgressItem } from '../services/watch_progress_item.ts';
import { groupByTitle } from './compare_saved.ts';
import { isSameWatched, progressOf, watchedTitle } from './title_progress.ts';

/** What is saved while the versions of a list are watched. */
function watch(kind: 'movie' | 'series', rows: readonly { name: string; tmdb?: number }[]) {
  // Ids are positions counted from 1, so `order[streamId - 1]` is the row again. Both id fields
  // are set so that the rows serve either kind.
  const titles = groupRows(
    kind,
    rows.map((row, at) => ({ stream_id: at + 1, series_id: at + 1, ...row })),
  );
  const items = titles.flatMap((title) =>
    title.versions.map(
      ({ id }): WatchProgressItem => ({
        ...(kind === 'movie' ? { mediaType: 'movie' } : { mediaType: 'episode', seriesId: id }),
        streamId: id,
        title: nameOfTitle(title),
        tmdbId: title.tmdbId ?? undefined,
        year: itemYear(title) ?? undefined,
        positionMs: 50,
        durationMs: 100,
        updatedAt: 1,
      }),
    ),
  );
  return { titles, items };
}

it.each(SAME_TITLES)(
  'tells apart what was watched of titles that share an id: %s',
  (_, rows, expected, kinds) => {
    // The grouping must not depend on which version was saved first.
    for (const order of [rows, rows.toReversed()])
      for (const kind of kinds) {
        const { titles, items } = watch(kind, order);
        // Writes a group as the numbers of its rows in the original order: "12 3" means that rows
        // 1 and 2 are one title and row 3 is another. `indexOf` works because the reversed list
        // holds the same row objects.
        const rowsOf = (entries: readonly WatchProgressItem[]) =>
          entries
            .map(({ streamId }) => rows.indexOf(order[streamId - 1]!) + 1)
            .sort()
            .join('');
        expect(groupByTitle(items, watchedTitle).map(rowsOf).sort().join(' ')).toBe(expected);
        // Where only a third name parts two, their pages may count both.
        if (rows.length > 2) continue;
        for (const title of titles) expect(expected.split(' ')).toContain(rowsOf(progressOf(items, title)));
      }
  },
);

const DUNE = { title: 'Dune', mediaType: 'movie', positionMs: 50, durationMs: 100, updatedAt: 1 } as const;
// A gap of one year, 2020 and 2021, still counts as one film, and so does a year missing on either
// side.
it.each<[saved: number | undefined, listed: string, isOne: boolean]>([
  [1984, 'Dune (1984)', true],
  [1984, 'Dune (2021)', false],
  [2020, 'Dune (2021)', true],
  [1984, 'Dune', true],
  [undefined, 'Dune (2021)', true],
])('takes "Dune" of %s for "%s" of the list: %s', (year, name, isOne) => {
  const [film] = groupRows('movie', [{ stream_id: 1, name }]);
  // The number may be the same by chance.
  for (const streamId of [1, 2])
    expect(progressOf([{ ...DUNE, streamId, year }], film!)).toHaveLength(isOne ? 1 : 0);
});

it('gives films of one name a card for each year, but a series whose date was corrected only one', () => {
  const watched = [1984, 2021, undefined].map((year, at) => ({ ...DUNE, streamId: at + 1, year }));
  // The entry without a year could belong to either film, so it stays alone. With only 2021 left,
  // it joins that one.
  expect(groupByTitle(watched, watchedTitle)).toHaveLength(3);
  expect(groupByTitle(watched.slice(1), watchedTitle)).toHaveLength(1);
  const series = watched.map((entry) => ({ ...entry, mediaType: 'episode', seriesId: 1 }) as const);
  expect(groupByTitle(series, watchedTitle)).toHaveLength(1);
  const episode = { ...DUNE, mediaType: 'episode', seriesId: 1, seasonNumber: 1, streamId: 9 } as const;
  const [first, second] = [1, 2].map((episodeNumber) => ({ ...episode, episodeNumber }));
  // Episodes are compared by number before anything else helps: another stream and year still
  // match, and an entry without an episode number matches on stream 9.
  expect(isSameWatched(first!, second!)).toBe(false);
  expect(isSameWatched(first!, { ...first!, streamId: 8, year: 2021 })).toBe(true);
  expect(isSameWatched(first!, episode)).toBe(true);
});
