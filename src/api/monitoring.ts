import type { Aliases, DateTime, Int, Maybe } from './contract.ts';

/**
 * The state of a provider, as its checks have shown it. Any member may be missing, but never of another type:
 * an unknown value is left out rather than sent as 0. Texts "for display" are shown as they are, so they come
 * in the language of the request.
 */
export interface PlaylistHealth extends PlaylistNames {
  currentStatus?: Maybe<string>;
  /** In percent. */
  uptime: number;
  /** In milliseconds, as everywhere here. */
  responseTime?: Maybe<Int>;
  totalIncidents: Int;
  incidentsBreakdown: { errors: Int; downtimes: Int };
  lastDowntime?: Maybe<{
    startTime?: Maybe<string>;
    endTime?: Maybe<string>;
    /** In minutes, and the same for display. */
    duration?: Maybe<Int>;
    durationText: string;
    reason?: Maybe<string>;
    impact?: Maybe<string>;
    isOngoing?: Maybe<boolean>;
  }>;
  /** `score` is in percent. */
  stability: { score: number; text?: Maybe<string>; isHealthy?: Maybe<boolean> };
  recentIncidents?: {
    type: string;
    timestamp: string;
    message: string;
    errorType?: Maybe<string>;
    isResolved?: Maybe<boolean>;
    duration?: Maybe<Int>;
    reason?: Maybe<string>;
    impact?: Maybe<string>;
    isOngoing?: Maybe<boolean>;
  }[];
  /** Without it, the provider counts as never measured. */
  measuredAt?: Maybe<DateTime>;
  periodCovered?: string;
  /** Against the period before. */
  trends?: Maybe<{
    incidents: {
      current: Int;
      previous: Int;
      delta?: Maybe<Int>;
      trend: 'improving' | 'worsening' | 'stable';
      percentChange?: Maybe<Int>;
    };
  }>;
  pagination?: Maybe<{ page: Int; limit: Int; total: Int; totalPages: Int; hasMore: boolean }>;
}
interface PlaylistNames {
  playlistId?: Maybe<string>;
  playlistName?: Maybe<string>;
}

/** All but the last two are for display. */
export interface Downtime {
  date: string;
  startTime: string;
  endTime: string;
  duration: string;
  reason: string;
  /** total, partiel or lenteur */
  impact: string;
  isOngoing?: boolean;
}

/** How long new releases take to reach the playlist. */
export interface ContentSpeed {
  /** For display. */
  boxOfficeDelay?: Maybe<string>;
  streamingDelay?: Maybe<string>;
  tvShowsDelay?: Maybe<string>;
  recentAdditions?: {
    title: string;
    type: 'film' | 'serie';
    addedAfter: string;
    releaseDate: string;
    source?: Maybe<string>;
    category?: Maybe<string>;
    platform?: Maybe<string>;
    originalReleaseDate?: Maybe<string>;
    delayDays?: Maybe<Int>;
    popularity?: Maybe<number>;
  }[];
  /** A, B, C, D, F, or N/A when there was too little to go by. */
  overallRating: string;
  delayMetrics?: Maybe<{ cinema?: Maybe<DelayTexts>; streaming?: Maybe<DelayTexts> }>;
  delayStats?: Maybe<{ cinema?: Maybe<DelayDays>; streaming?: Maybe<DelayDays> }>;
  analysisStats?: Maybe<{
    moviesAnalyzed?: Maybe<Int>;
    cinemaMoviesAnalyzed: Int;
    streamingMoviesAnalyzed: Int;
    seriesAnalyzed?: Int;
    totalContent?: Maybe<Int>;
  }>;
  /** The stored analysis is due for renewal. */
  stale?: boolean;
}
interface DelayTexts {
  typical?: Maybe<string>;
  worstCase75: string;
  immediateRate: string;
  fastRate: string;
}
interface DelayDays {
  min: Int;
  max: Int;
  median: Int;
  q1: Int;
  q3: Int;
}

/** What the lists of a playlist hold. Percentages are whole numbers from 0 to 100. */
export interface LibraryAnalytics extends PlaylistNames {
  summary: { total: Int; totalDelta?: Maybe<Int>; breakdown: KindCounts; deltas: KindCounts };
  quality?: {
    count4K: Int;
    countHD: Int;
    countSD: Int;
    countOther: Int;
    percentage4K: number;
    percentageHD: number;
    percentageSD: number;
    percentageOther: number;
  };
  qualityByType?: { channels: QualityCounts; movies: QualityCounts; series: QualityCounts };
  trends?: {
    added: Int;
    removed: Int;
    channelsDelta: Int;
    moviesDelta: Int;
    seriesDelta: Int;
    avgQuality: string;
    lastUpdate?: Maybe<DateTime>;
    diversityScore: Int;
  };
  /** `type` is live, movie or series. */
  topCategories?: { name: string; count: Int; type: string; percentage: number }[];
  recentAdditions?: { today: Additions; thisWeek: Additions; thisMonth: Additions };
  /** By language code. */
  languages?: Record<string, { count: Int; percentage: Int }>;
  formats?: { name: string; count: Int; icon: string }[];
  genres?: { genre: string; count: Int; percentage: Int; type: string }[];
  epgCoverage?: { withEpg: Int; withoutEpg: Int; total: Int; percentage: Int; status: string };
  cache?: { valid: boolean; age: string; expiresIn: string; lastUpdated?: Maybe<DateTime> };
  analyzedAt?: Maybe<DateTime>;
  /** `avgDuration` is in days. */
  catchupStats?: Maybe<{
    withCatchup: Int;
    withoutCatchup: Int;
    percentage: Int;
    avgDuration: Int;
    total: Int;
  }>;
  contentAgeStats?: Maybe<{
    thisMonth: Int;
    thisYear: Int;
    older: Int;
    total: Int;
    thisMonthPercent: Int;
    thisYearPercent: Int;
    olderPercent: Int;
  }>;
  metadataCompleteness?: Maybe<{
    withPoster?: Maybe<Int>;
    withPlot?: Maybe<Int>;
    withRating?: Maybe<Int>;
    total: Int;
    posterPercent: Int;
    plotPercent: Int;
    ratingPercent: Int;
  }>;
}
interface KindCounts {
  channels: Int;
  movies: Int;
  series: Int;
}
interface QualityCounts {
  k4: Int;
  fhd: Int;
  hd: Int;
  sd: Int;
}
interface Additions {
  count: Int;
  items: { id: string; name: string; type: string; quality: string; addedAt?: Maybe<DateTime> }[];
}

export interface AvailabilityStats extends PlaylistNames {
  totalIncidents: Int;
  totalDowntimes?: Maybe<Int>;
  totalErrors?: Maybe<Int>;
  /** These three are for display. The last is the mean time between failures. */
  avgDowntimeDuration: string;
  longestDowntime: string;
  mtbf: string;
  downtimesList: Downtime[];
  calculatedAt?: Maybe<DateTime>;
  periodDays: Int;
  /** When the first check of the period was made. */
  checkedSince?: Maybe<DateTime>;
}

export interface UptimeHistory {
  playlistId?: Maybe<string>;
  periodDays?: Maybe<Int>;
  startDate: DateTime;
  endDate: DateTime;
  dataPoints: { timestamp: DateTime; uptime: number; status: string; responseTime: Int }[];
  summary?: Maybe<{ totalChecks: Int; averageUptime: number; minUptime?: number; maxUptime?: number }>;
}

export interface NetworkMetrics extends Aliases<OtherMetricName> {
  pingMs?: Maybe<Int>;
  /** In Mbit/s. */
  bandwidthValue?: Maybe<number>;
  dnsLookupMs?: Maybe<Int>;
  jitterMs?: Maybe<Int>;
  measuredAt?: Maybe<DateTime>;
}
type OtherMetricName =
  | 'ping'
  | 'pingValue'
  | 'bandwidth'
  | 'bandwidthMbps'
  | 'dnsLookup'
  | 'dnsLookupValue'
  | 'jitter'
  | 'jitterValue'
  | 'lastCheckAt';

export interface ServerInfo extends PlaylistNames, Aliases<'streamType'> {
  location?: Maybe<string>;
  timezone?: Maybe<string>;
  protocol: string;
  /** xtream, m3u or hls */
  playlistType: string;
  hostname: string;
  port: Int;
  authStatus: string;
  hasCredentials?: Maybe<boolean>;
  /** For display. */
  expiration?: string;
  expirationDate?: Maybe<DateTime>;
  isExpired: boolean;
  urlPreview?: Maybe<string>;
  lastCheckedAt?: Maybe<DateTime>;
}

export interface Ranking {
  position?: Maybe<Int>;
  totalProviders?: Maybe<Int>;
  score?: Maybe<number>;
  category?: string;
  betterThan?: Maybe<Int>;
  strengths?: string[];
  weaknesses?: string[];
  calculatedAt?: Maybe<DateTime>;
  scoreBreakdown?: Maybe<{
    uptimeScore: number;
    performanceScore: number;
    reliabilityScore: number;
    contentScore: number;
  }>;
}

export interface AccountDevice extends Aliases<'device_name' | 'device_type' | 'ip_address'> {
  deviceName?: Maybe<string>;
  /** MOBILE, TV, COMPUTER or TABLET */
  deviceType?: Maybe<string>;
  ipAddress?: Maybe<string>;
  location?: Maybe<string>;
  /** Shown when there is no location. */
  platform?: Maybe<string>;
  lastActiveAt: DateTime;
}

/** A film by which the speed is measured: TMDB id, title, original title and year. */
export interface SpeedCandidate {
  i: Int;
  t: string;
  o?: Maybe<string>;
  y?: Maybe<Int>;
}

export interface MonitoringCalls {
  /** The devices of the account, for the viewer to recognise. */
  'GET /me/subscription/devices': { data: { devices: AccountDevice[] } };
  /** Checks the provider now. */
  'POST /monitoring/force/:id': object;
  'GET /playlists/:id/health': { data: PlaylistHealth };
  'GET /playlists/:id/availability-stats': { query: { days: Int }; data: AvailabilityStats };
  'GET /playlists/:id/downtime-history': { data: Downtime[] };
  /** 403 or 404: there is none. */
  'GET /playlists/:id/health/uptime-history': { query: { days: Int }; data: UptimeHistory };
  'GET /playlists/:id/network-metrics': { data: NetworkMetrics };
  'GET /playlists/:id/server-info': { data: ServerInfo };
  /** Scores are out of 10, `betterThan` is in percent. */
  'GET /playlists/:id/ranking': { data: Ranking };
  /** NO_CACHE: it has not been analysed yet. */
  'GET /playlists/:id/library-analytics': {
    data: LibraryAnalytics | { status: 'NO_CACHE'; message?: string };
  };
  /** With `cacheOnly`, no new analysis is made. 403: this kind of playlist cannot be analysed. */
  'GET /playlists/:id/content-speed': { query: { cacheOnly?: '1' }; data: ContentSpeed };
  'GET /playlists/:id/content-speed/candidates': {
    data: { cinema: SpeedCandidate[]; streaming: SpeedCandidate[] };
  };
  /** A device tells when those films arrived, in seconds since 1970, and how many films there are in all. */
  'POST /playlists/:id/content-speed': {
    body: { movies: readonly { tmdbId: Int; name: string; added: Int }[]; total: Int };
    data: ContentSpeed;
  };
}
