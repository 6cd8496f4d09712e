import type * as Api from '#api/index.ts';
import {
  anyAsText,
  backendRecord,
  each,
  flag,
  integer,
  list,
  oneOf,
  optional,
  real,
  realOr,
  record,
  text,
  textOr,
} from './readers.ts';

/** Delays in days. */
const readDelayDistribution = record(each(integer, 'min', 'max', 'median', 'q1', 'q3'));
export type DelayDistribution = ReturnType<typeof readDelayDistribution>;

const readDelayMetric = record({
  ...each(text, 'typical', 'worstCase75'),
  ...each(textOr('0%'), 'immediateRate', 'fastRate'),
});

/** How long new releases take to reach the provider's catalogue. */
export const readContentSpeedInfo = backendRecord<Api.ContentSpeed>()({
  ...each(text, 'boxOfficeDelay', 'streamingDelay', 'tvShowsDelay'),
  /** A letter from A to F. It is empty or "N/A" when there was too little data. */
  overallRating: text,
  recentAdditions: list(
    record({
      ...each(text, 'title', 'addedAfter', 'releaseDate'),
      type: oneOf('film', 'serie'),
      ...each(optional(text), 'source', 'category', 'platform', 'originalReleaseDate'),
      delayDays: optional(integer),
      popularity: optional(real),
    }),
  ),
  delayMetrics: optional(record(each(optional(readDelayMetric), 'cinema', 'streaming'))),
  delayStats: optional(record(each(optional(readDelayDistribution), 'cinema', 'streaming'))),
  analysisStats: optional(
    record(
      each(
        integer,
        'moviesAnalyzed',
        'cinemaMoviesAnalyzed',
        'streamingMoviesAnalyzed',
        'seriesAnalyzed',
        'totalContent',
      ),
    ),
  ),
  /** The backend's stored analysis is due for renewal. */
  stale: flag,
});
export type ContentSpeedInfo = ReturnType<typeof readContentSpeedInfo>;

const readCompactCandidate = backendRecord<Api.SpeedCandidate>()({
  i: realOr(),
  t: anyAsText,
  o: optional(anyAsText),
  y: optional(real),
});

/** A film whose arrival date the backend wants to know. */
export function readContentSpeedCandidate(value: unknown) {
  const { i, t, o, y } = readCompactCandidate(value);
  return { tmdbId: Math.trunc(i), title: t, originalTitle: o, year: y };
}
export type ContentSpeedCandidate = ReturnType<typeof readContentSpeedCandidate>;
