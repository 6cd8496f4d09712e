/*
 * Builds the readers that turn the backend's JSON about uptime, incidents, downtimes and ranking
 * into plain records. Each exported reader is a `backendRecord`, so field names are checked
 * against the API type by the compiler and values are checked at run time. Missing fields mostly
 * get defaults, a wrong type in a strict field throws a 'format' failure, and an unreadable list
 * row is dropped without failing the record around it.
 */
import type * as Api from '#api/index.ts';
import {
  anyAsText,
  backendRecord,
  date,
  each,
  flag,
  integer,
  integerOr,
  lenientCount,
  lenientDate,
  list,
  oneOf,
  optional,
  real,
  realOr,
  record,
  text,
  textOr,
} from './readers.ts';

/**
 * A missing `lastDowntime`, `trends` or `pagination` stays null, whereas a missing `stability` or
 * `incidentsBreakdown` is filled with defaults.
 */
export const readPlaylistHealth = backendRecord<Api.PlaylistHealth>()({
  ...each(text, 'playlistId', 'playlistName', 'periodCovered'),
  currentStatus: textOr('UNKNOWN'),
  // Clamped after `real` has checked the type: 140 gives 100, a missing value gives 0, and a text
  // still throws.
  uptime: (value) => Math.min(100, Math.max(0, real(value))),
  ...each(lenientCount, 'responseTime', 'totalIncidents'),
  incidentsBreakdown: record(each(integer, 'errors', 'downtimes')),
  lastDowntime: optional(
    record({
      ...each(text, 'startTime', 'durationText'),
      ...each(optional(text), 'endTime', 'reason'),
      duration: optional(integer),
      impact: textOr('UNKNOWN'),
      isOngoing: flag,
    }),
  ),
  stability: record({ score: real, text, isHealthy: flag }),
  recentIncidents: list(
    record({
      type: textOr('unknown'),
      ...each(text, 'timestamp', 'message'),
      ...each(optional(text), 'errorType', 'reason', 'impact'),
      ...each(optional(flag), 'isResolved', 'isOngoing'),
      duration: optional(integer),
    }),
  ),
  measuredAt: lenientDate,
  trends: optional(
    record({
      incidents: record({
        ...each(integer, 'current', 'previous', 'delta', 'percentChange'),
        trend: oneOf('stable', 'improving', 'worsening'),
      }),
    }),
  ),
  pagination: optional(
    record({
      page: integerOr(1),
      limit: integerOr(10),
      ...each(integer, 'total', 'totalPages'),
      hasMore: flag,
    }),
  ),
});
export type PlaylistHealth = ReturnType<typeof readPlaylistHealth>;

/** These are display texts, which the backend formats. */
const downtimeTexts = each(text, 'date', 'startTime', 'endTime', 'duration', 'reason');

/**
 * An impact outside these words reads as 'total', because `oneOf` falls back to its first word.
 * Reordering them would change that default.
 */
export const readDowntimeRecord = backendRecord<Api.Downtime>()({
  ...downtimeTexts,
  impact: oneOf('total', 'partiel', 'lenteur'),
});

const readDowntimeItem = record({
  ...downtimeTexts,
  // Keeps words it doesn't know, unlike the reader above: ' Partial ' becomes 'partial', and null
  // becomes 'total'.
  impact: (value) =>
    anyAsText(value ?? 'total')
      .trim()
      .toLowerCase(),
  isOngoing: flag,
});
export type DowntimeItem = ReturnType<typeof readDowntimeItem>;

export const readAvailabilityStats = backendRecord<Api.AvailabilityStats>()({
  ...each(text, 'playlistId', 'playlistName'),
  ...each(integer, 'totalIncidents', 'totalDowntimes', 'totalErrors'),
  ...each(textOr('-'), 'avgDowntimeDuration', 'longestDowntime'),
  mtbf: textOr('∞'),
  downtimesList: list(readDowntimeItem),
  calculatedAt: optional(date),
  periodDays: integerOr(7),
  checkedSince: optional(date),
});

/**
 * `uptime` and `timestamp` have no default. A point that lacks either one throws, and `list` then
 * leaves it out, so a gap is never shown as 0% uptime.
 */
const readUptimePoint = record({
  timestamp: date,
  uptime: realOr(),
  status: textOr('UNKNOWN'),
  responseTime: integer,
});
export type UptimePoint = ReturnType<typeof readUptimePoint>;

/**
 * Both dates are required, so a history without one is refused as a whole, while a missing
 * `summary` reads as zeros.
 */
export const readUptimeHistory = backendRecord<Api.UptimeHistory>()({
  playlistId: text,
  periodDays: integerOr(7),
  ...each(date, 'startDate', 'endDate'),
  dataPoints: list(readUptimePoint),
  summary: record({ totalChecks: integer, ...each(real, 'averageUptime', 'minUptime', 'maxUptime') }),
});
export type UptimeHistory = ReturnType<typeof readUptimeHistory>;

export const readRankingInfo = backendRecord<Api.Ranking>()({
  ...each(integer, 'position', 'totalProviders', 'betterThan'),
  score: real,
  category: text,
  ...each(list(text), 'strengths', 'weaknesses'),
  calculatedAt: lenientDate,
  scoreBreakdown: optional(
    record(each(real, 'uptimeScore', 'performanceScore', 'reliabilityScore', 'contentScore')),
  ),
});
