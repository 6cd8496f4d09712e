/*
 * Turns backend rows and stored pins into the records the feature works with. The types are
 * derived from the readers, so changing a reader changes its type everywhere. Where a value can't
 * be read, a reader puts null, 0, an empty string or the present time, and callers rely on these
 * defaults. `readSearchHit` is the base that scan results and pins extend, which lets `withProbe`
 * update a channel in any of those lists.
 */
import type * as Api from '#api/index.ts';
import { isObject, objectsOf, type Row, realOf, textOf, timeOf, wholeNumberOf } from '#core/read_values.ts';
import { cleanCategoryNames } from '#text/category_merging.ts';

/**
 * The order is also the order of the tiles on the narrow summary card, and the status types derive
 * from this list.
 */
export const CHANNEL_STATUSES = ['up', 'slow', 'down', 'unknown'] as const;
export type ChannelStatus = (typeof CHANNEL_STATUSES)[number];
export type StatusCounts = Readonly<Record<ChannelStatus, number>>;

export type ChannelSearchHit = ReturnType<typeof readSearchHit>;
export type ChannelHealthResult = ReturnType<typeof readHealthResult>;
export type StreamAnalysis = ReturnType<typeof readStreamAnalysis>;
export type ChannelScanResult = ReturnType<typeof readScanResult>;
export type ChannelCategory = ReturnType<typeof readCategory>;
export type ChannelCategoryOverview = ReturnType<typeof readCategoryOverview>;
export type HealthHistory = ReturnType<typeof readHealthHistory>;
export type HealthSnapshot = HealthHistory['snapshots'][number];
export type HealthHistorySummary = NonNullable<HealthHistory['summary']>;
/** `status` and `responseTime` are the last ones known to this device. */
export type PinnedChannel = ChannelSearchHit & { readonly pinnedAt: string };

/**
 * An unreadable count becomes 0, so callers can compare and add without a null check.
 */
const count = (value: unknown) => wholeNumberOf(value) ?? 0;
/**
 * Accepts the exact words only: 'slow' stays, while 'SLOW' or a new word gives null.
 */
const statusOf = (value: unknown) => CHANNEL_STATUSES.find((status) => status === value) ?? null;
/**
 * A time that can't be read becomes the moment of reading, so such a snapshot or pin looks brand
 * new.
 */
const timeOrNow = (value: unknown) => timeOf(value) ?? Date.now();

/** Also what every list and the detail sheet know about a channel. */
export const readSearchHit = (row: Api.Unread<Api.ChannelHit>) => ({
  index: count(row.index),
  name: textOf(row.name) ?? '',
  group: textOf(row.group) ?? '',
  logoUrl: textOf(row.logoUrl),
  status: statusOf(row.status),
  responseTime: wholeNumberOf(row.responseTime),
  resolution: textOf(row.resolution),
  audio: textOf(row.audio),
});

/** The stream's address is not kept: it contains the login, and nothing shows it. */
export const readHealthResult = (row: Api.Unread<Api.ChannelHealth>) => ({
  ...readSearchHit(row),
  status: statusOf(row.status) ?? 'down',
  responseTime: count(row.responseTime),
  statusCode: wholeNumberOf(row.statusCode),
  contentType: textOf(row.contentType),
  error: textOf(row.error),
  streamAnalysis: isObject(row.streamAnalysis) ? readStreamAnalysis(row.streamAnalysis) : null,
});

/**
 * Members are read one by one, so a stream whose audio could not be analysed still keeps its video
 * figures, with null for the rest.
 */
const readStreamAnalysis = (row: Api.Unread<Api.StreamAnalysis>) => ({
  videoCodec: textOf(row.videoCodec),
  videoWidth: wholeNumberOf(row.videoWidth),
  videoHeight: wholeNumberOf(row.videoHeight),
  videoResolutionLabel: textOf(row.videoResolutionLabel),
  videoBitrate: wholeNumberOf(row.videoBitrate),
  videoFps: realOf(row.videoFps),
  videoProfile: textOf(row.videoProfile),
  audioCodec: textOf(row.audioCodec),
  audioChannels: wholeNumberOf(row.audioChannels),
  audioChannelLayout: textOf(row.audioChannelLayout),
  audioSampleRate: wholeNumberOf(row.audioSampleRate),
  audioBitrate: wholeNumberOf(row.audioBitrate),
  containerFormat: textOf(row.containerFormat),
  totalBitrate: wholeNumberOf(row.totalBitrate),
});

/**
 * The total is the backend's own figure and not a sum of the four counts, so don't rely on the two
 * being equal.
 */
const readCounts = (row: Api.Unread<Api.ChannelScan>) => ({
  up: count(row.up),
  slow: count(row.slow),
  down: count(row.down),
  unknown: count(row.unknown),
  total: count(row.total),
});

/**
 * The counts are taken from the row and not recounted from `results`. `fromCache` holds only for a
 * literal true; anything else makes the store treat the scan as new and refresh the overview and
 * history. Resolution labels are kept as sent, and a missing object gives an empty map.
 */
export const readScanResult = (row: Api.Unread<Api.ChannelScan>) => ({
  ...readCounts(row),
  durationMs: realOf(row.durationMs) ?? 0,
  results: objectsOf(row.results).map(readHealthResult),
  fromCache: row.fromCache === true,
  resolutionCounts: new Map(
    Object.entries(isObject(row.resolutionCounts) ? row.resolutionCounts : {}).map(([label, value]) => [
      label,
      count(value),
    ]),
  ),
});

/**
 * Keeps the name exactly as sent, because it is the key for category scans, for the saved order
 * and for looking up the shown name.
 */
const readCategory = (row: Api.Unread<Api.ChannelCategory>) => ({
  name: textOf(row.name) ?? '',
  count: count(row.count),
  scanned: row.scanned === true,
  up: count(row.up),
  slow: count(row.slow),
  down: count(row.down),
});

/**
 * The shown names are worked out from the whole list at once, keyed by the original names.
 * `globalSummary` is null unless the backend says it has scanned and also sends the figures, so
 * zeros are not mistaken for a result.
 */
export const readCategoryOverview = (row: Api.Unread<Api.ChannelCategories>) => {
  const categories = objectsOf(row.categories).map(readCategory);
  return {
    categories,
    /** What each category is called on screen. */
    shownNames: cleanCategoryNames(categories.map(({ name }) => name)),
    totalChannels: count(row.totalChannels),
    globalSummary:
      row.globalScanned === true && isObject(row.globalSummary) ? readCounts(row.globalSummary) : null,
  };
};

/**
 * The summary stays null when the backend sends none, and the history card can't be drawn without
 * it. The default of 7 days matches the span the service asks for.
 */
export const readHealthHistory = ({ snapshots, summary, days }: Api.Unread<Api.ChannelHistory>) => ({
  snapshots: objectsOf(snapshots).map((row: Api.Unread<Api.ChannelSnapshot>) => ({
    healthScore: realOf(row.healthScore) ?? 0,
    scannedAt: timeOrNow(row.scannedAt),
  })),
  summary: isObject(summary) ? readTrend(summary) : null,
  days: wholeNumberOf(days) ?? 7,
});

/**
 * The trend is kept as free text, so code that compares it needs a branch for words it doesn't
 * know.
 */
const readTrend = (row: Api.Unread<Api.ChannelTrend>) => ({
  currentHealthScore: realOf(row.currentHealthScore) ?? 0,
  trend: textOf(row.trend) ?? 'stable',
  avgHealthScore: realOf(row.avgHealthScore) ?? 0,
  totalChannels: count(row.totalChannels),
  dataPoints: count(row.dataPoints),
  worstCategory: textOf(row.worstCategory),
});

/**
 * Renames the backend's members and then uses the reader for stored pins, so both sources give the
 * same record. The new names come after the spread and therefore win.
 */
export const readBackendPin = (row: Api.Unread<Api.PinnedChannel>) =>
  readStoredPin({ ...row, index: row.channelIndex, name: row.channelName, group: row.channelGroup });

/**
 * The last known status and response time replace any `status` and `responseTime` in the row;
 * without them both are null. The time of pinning is brought into ISO form.
 */
export const readStoredPin = (row: Row): PinnedChannel => ({
  ...readSearchHit({ ...row, status: row.lastStatus, responseTime: row.lastResponseTime }),
  pinnedAt: new Date(timeOrNow(row.pinnedAt)).toISOString(),
});

/**
 * The reverse of `readStoredPin`, so a member renamed in one must be renamed in the other.
 * `sortOrder` is only written: the reader drops it, and rows have to be put in order before they
 * are read.
 */
export const storedFormOfPin = ({ status, responseTime, ...pin }: PinnedChannel, sortOrder: number) => ({
  ...pin,
  lastStatus: status,
  lastResponseTime: responseTime,
  sortOrder,
});

/** What a deep probe changes about a channel in any list. */
export const withProbe = <Channel extends ChannelSearchHit>(
  channel: Channel,
  probe: ChannelHealthResult,
): Channel => ({
  ...channel,
  status: probe.status,
  responseTime: probe.responseTime,
  resolution: probe.resolution ?? channel.resolution,
  audio: probe.audio ?? channel.audio,
});
