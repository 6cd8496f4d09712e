import { expect, it } from 'vitest';
import { itemYear, nameOfTitle } from '#features/catalogue';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import { SAME_TITLES } from '#text/testing/same_titles.ts';
import type { WatchProgressItem } from '../services/watch_progress_item.ts';
import { groupByTitle } from './compare_saved.ts';
import { progressOf, watchedTitle } from './title_progress.ts';

/** What is saved while the versions of a list are watched. */
function watch(kind: 'movie' | 'series', rows: readonly { name: string; tmdb?: number }[]) {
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

it.each(SAME_TITLES)('tells apart what was watched of titles that share an id: %s', (_, rows, expected) => {
  for (const order of [rows, rows.toReversed()])
    for (const kind of ['movie', 'series'] as const) {
      const { titles, items } = watch(kind, order);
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
});
