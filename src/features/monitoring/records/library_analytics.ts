/*
 * Reads the backend's breakdown of a catalogue: counts, quality, languages, genres, EPG coverage
 * and recent additions. Small readers for counts and shares are composed into one `backendRecord`.
 * Missing numbers become 0 and missing sections are filled with defaults, except the `optional`
 * ones, which become null. A fractional count outside a list row fails the whole read.
 */
import type * as Api from '#api/index.ts';
import {
  anyAsText,
  backendRecord,
  date,
  each,
  flag,
  integer,
  list,
  object,
  optional,
  real,
  record,
  text,
  textOr,
} from './readers.ts';

/**
 * Supplies both the `LibraryKind` type and the keys of `breakdown`, `deltas` and `qualityByType`.
 * Without `as const` the type would widen to `string`. A kind added here becomes a field of all
 * three records, and the compiler refuses it if the API type lacks the name.
 */
export const LIBRARY_KINDS = ['channels', 'movies', 'series'] as const;
export type LibraryKind = (typeof LIBRARY_KINDS)[number];

const readKindCounts = record(each(integer, ...LIBRARY_KINDS));
const readQualityCounts = record(each(integer, 'k4', 'fhd', 'hd', 'sd'));
export type QualityCounts = ReturnType<typeof readQualityCounts>;

const readLanguageShare = record(each(integer, 'count', 'percentage'));
/**
 * `count` is read apart from `items` and isn't lowered when `list` drops an unreadable row, so the
 * two can differ. A malformed `addedAt` drops its item, but a missing one is kept as null.
 */
const readAdditionWindow = record({
  count: integer,
  items: list(
    record({ id: anyAsText, ...each(text, 'name', 'type'), quality: textOr('SD'), addedAt: optional(date) }),
  ),
});

/** The backend's analysis of what a playlist's catalogue contains. */
export const readLibraryAnalytics = backendRecord<Api.LibraryAnalytics>()({
  ...each(text, 'playlistId', 'playlistName'),
  summary: record({
    ...each(integer, 'total', 'totalDelta'),
    ...each(readKindCounts, 'breakdown', 'deltas'),
  }),
  quality: record({
    ...each(integer, 'count4K', 'countHD', 'countSD', 'countOther'),
    ...each(real, 'percentage4K', 'percentageHD', 'percentageSD', 'percentageOther'),
  }),
  qualityByType: record(each(readQualityCounts, ...LIBRARY_KINDS)),
  trends: record({
    ...each(integer, 'added', 'removed', 'channelsDelta', 'moviesDelta', 'seriesDelta', 'diversityScore'),
    avgQuality: textOr('SD'),
    lastUpdate: optional(date),
  }),
  topCategories: list(record({ ...each(text, 'name', 'type'), count: integer, percentage: real })),
  recentAdditions: record(each(readAdditionWindow, 'today', 'thisWeek', 'thisMonth')),
  // The keys are whatever codes the backend sends, so `record` with its fixed names doesn't fit.
  // No share is skipped when it is bad, as a `list` row would be: a `percentage` of 12.5 under one
  // code fails the whole analysis.
  languages: (value) =>
    Object.fromEntries(
      Object.entries(object(value)).map(([code, share]) => [code, readLanguageShare(share)]),
    ),
  formats: list(record({ name: text, count: integer, icon: textOr('high_quality') })),
  genres: list(record({ ...each(text, 'genre', 'type'), ...each(integer, 'count', 'percentage') })),
  epgCoverage: record({
    ...each(integer, 'withEpg', 'withoutEpg', 'total', 'percentage'),
    status: textOr('poor'),
  }),
  cache: record({ valid: flag, age: textOr('0h'), expiresIn: text, lastUpdated: optional(date) }),
  analyzedAt: optional(date),
  catchupStats: optional(
    record(each(integer, 'withCatchup', 'withoutCatchup', 'percentage', 'avgDuration', 'total')),
  ),
  contentAgeStats: optional(
    record(
      each(
        integer,
        'thisMonth',
        'thisYear',
        'older',
        'total',
        'thisMonthPercent',
        'thisYearPercent',
        'olderPercent',
      ),
    ),
  ),
  metadataCompleteness: optional(
    record(
      each(
        integer,
        'withPoster',
        'withPlot',
        'withRating',
        'total',
        'posterPercent',
        'plotPercent',
        'ratingPercent',
      ),
    ),
  ),
});
export type LibraryAnalytics = ReturnType<typeof readLibraryAnalytics>;
