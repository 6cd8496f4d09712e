import { sum } from './check_history.ts';
import type { LibraryItem, LibraryKind } from './library_items.ts';

/** Only a guard: the page says how many categories there are. */
const CATEGORIES_PER_KIND = 1000;
const CATEGORY_TYPES = { channels: 'live', movies: 'movie', series: 'series' } as const;

const percent = (part: number, total: number) => (total > 0 ? Math.round((100 * part) / total) : 0);

function countBy(items: readonly LibraryItem[], keysOf: (item: LibraryItem) => string | readonly string[]) {
  const counts = new Map<string, number>();
  for (const item of items)
    for (const key of [keysOf(item)].flat()) counts.set(key, (counts.get(key) ?? 0) + 1);
  return counts;
}

export function libraryStatistics(listed: readonly LibraryItem[]) {
  const items = listed.filter(({ isHeading }) => !isHeading);
  const ofKind = (wanted: LibraryKind) => items.filter(({ kind }) => kind === wanted);
  const kinds = { channels: ofKind('channels'), movies: ofKind('movies'), series: ofKind('series') };
  const { channels, movies, series } = kinds;
  const titles = [...movies, ...series];
  const languages = [...countBy(items, ({ language }) => language)];
  return {
    // The playlist's own count includes the headings, because a portal states only its totals.
    breakdown: { channels: listed.length - titles.length, movies: movies.length, series: series.length },
    qualityByType: { channels: qualities(channels), movies: qualities(movies), series: qualities(series) },
    topCategories: (['channels', 'movies', 'series'] as const).flatMap((kind) =>
      topCategories(kind, kinds[kind]),
    ),
    languages: Object.fromEntries(
      languages.map(([code, count]) => [code, { count, percentage: percent(count, items.length) }]),
    ),
    epgCoverage: guideCoverage(channels),
    catchupStats: catchup(channels),
    contentAgeStats: contentAge(titles.flatMap(({ addedAt }) => addedAt ?? [])),
    metadataCompleteness: completeness(titles.filter(({ hasRating }) => hasRating !== undefined)),
  };
}

/** Entries whose name and category state no quality are not counted. */
function qualities(items: readonly LibraryItem[]) {
  const counts = countBy(items, ({ quality }) => quality);
  const [k4 = 0, fhd = 0, hd = 0, sd = 0] = ['4K', 'FHD', 'HD', 'SD'].map((label) => counts.get(label));
  return { k4, fhd, hd, sd };
}

const topCategories = (kind: LibraryKind, items: readonly LibraryItem[]) =>
  [...countBy(items, ({ categories }) => categories)]
    .filter(([name]) => name !== '')
    .sort(([, one], [, other]) => other - one)
    .slice(0, CATEGORIES_PER_KIND)
    .map(([name, count]) => ({
      name,
      count,
      type: CATEGORY_TYPES[kind],
      percentage: (100 * count) / items.length,
    }));

function guideCoverage(channels: readonly LibraryItem[]) {
  const total = channels.length;
  const withEpg = channels.filter(({ hasGuide }) => hasGuide).length;
  const percentage = percent(withEpg, total);
  const grades = [
    ['excellent', 80],
    ['good', 60],
    ['fair', 40],
    ['low', 0],
  ] as const;
  const status = withEpg === 0 ? 'none' : grades.find(([, lowest]) => percentage >= lowest)![0];
  return { withEpg, withoutEpg: total - withEpg, total, percentage, status };
}

function catchup(channels: readonly LibraryItem[]) {
  const total = channels.length;
  const days = channels.flatMap(({ archiveDays }) => archiveDays || []);
  return {
    withCatchup: days.length,
    withoutCatchup: total - days.length,
    percentage: percent(days.length, total),
    avgDuration: Math.round(sum(days) / Math.max(1, days.length)),
    total,
  };
}

function contentAge(addedTimes: readonly number[]) {
  const today = new Date();
  const addedSince = (month: number) => {
    const start = new Date(today.getFullYear(), month).getTime();
    return addedTimes.filter((time) => time >= start).length;
  };
  const total = addedTimes.length;
  const thisMonth = addedSince(today.getMonth());
  const thisYear = addedSince(0) - thisMonth;
  const older = total - thisYear - thisMonth;
  return {
    thisMonth,
    thisYear,
    older,
    total,
    thisMonthPercent: percent(thisMonth, total),
    thisYearPercent: percent(thisYear, total),
    olderPercent: percent(older, total),
  };
}

function completeness(titles: readonly LibraryItem[]) {
  const total = titles.length;
  const count = (fact: 'hasPoster' | 'hasPlot' | 'hasRating') => titles.filter((title) => title[fact]).length;
  const [withPoster, withPlot, withRating] = [count('hasPoster'), count('hasPlot'), count('hasRating')];
  return {
    withPoster,
    withPlot,
    withRating,
    total,
    posterPercent: percent(withPoster, total),
    // Most film lists have no field for the plot, which says nothing about whether the provider knows it.
    plotPercent: percent(withPlot, titles.filter(({ hasPlot }) => hasPlot !== undefined).length),
    ratingPercent: percent(withRating, total),
  };
}
