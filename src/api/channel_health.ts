import type { DateTime, Int, Maybe } from './contract.ts';

/** A channel of a playlist. `index` is its stream id, by which devices know it as well. */
export interface ScannedChannel {
  index: Int;
  name: string;
  group: string;
  /** Better left out: no device needs it, and it contains the login. */
  url?: Maybe<string>;
  logoUrl?: Maybe<string>;
  /** 4K, FHD, HD or SD */
  resolution?: Maybe<string>;
  audio?: Maybe<string>;
}
export interface ChannelHealth extends ScannedChannel {
  status: 'up' | 'slow' | 'down' | 'unknown';
  /** In milliseconds. */
  responseTime: Int;
  statusCode?: Maybe<Int>;
  contentType?: Maybe<string>;
  error?: Maybe<string>;
  /** Only of a channel that was checked by itself. */
  streamAnalysis?: Maybe<StreamAnalysis>;
}
export interface StreamAnalysis {
  videoCodec?: Maybe<string>;
  videoWidth?: Maybe<Int>;
  videoHeight?: Maybe<Int>;
  videoResolutionLabel?: Maybe<string>;
  videoBitrate?: Maybe<Int>;
  videoFps?: Maybe<number>;
  videoProfile?: Maybe<string>;
  audioCodec?: Maybe<string>;
  audioChannels?: Maybe<Int>;
  audioChannelLayout?: Maybe<string>;
  audioSampleRate?: Maybe<Int>;
  audioBitrate?: Maybe<Int>;
  containerFormat?: Maybe<string>;
  totalBitrate?: Maybe<Int>;
}
/** What a search finds, with the state that the last check has shown. */
export type ChannelHit = ScannedChannel & Partial<Pick<ChannelHealth, 'status' | 'responseTime'>>;

export interface ChannelScan extends ChannelCounts {
  unknown: Int;
  durationMs: number;
  scannedAt?: Maybe<DateTime>;
  fromCache: boolean;
  groups?: Maybe<string[]>;
  /** By label. */
  resolutionCounts: Record<string, Int>;
  results: ChannelHealth[];
}
export interface ChannelCounts {
  total: Int;
  up: Int;
  slow: Int;
  down: Int;
}
export interface ChannelCategories {
  categories: ChannelCategory[];
  totalChannels: Int;
  sampleScanned?: Maybe<boolean>;
  sampleSummary?: Maybe<object>;
  /** All channels have been scanned, and this is the result. */
  globalScanned: boolean;
  globalSummary?: Maybe<ChannelCounts>;
}
export interface ChannelCategory {
  name: string;
  count: Int;
  scanned: boolean;
  up?: Maybe<Int>;
  slow?: Maybe<Int>;
  down?: Maybe<Int>;
}
/** Scores are in percent. */
export interface ChannelHistory {
  days: Int;
  /** Oldest first. */
  snapshots: ChannelSnapshot[];
  summary?: Maybe<ChannelTrend>;
}
export interface ChannelSnapshot {
  healthScore: number;
  scannedAt: DateTime;
}
export interface ChannelTrend {
  currentHealthScore: number;
  trend: 'improving' | 'degrading' | 'stable';
  avgHealthScore: number;
  totalChannels: Int;
  dataPoints: Int;
  worstCategory?: Maybe<string>;
}

export interface PinnedChannel {
  channelIndex: Int;
  channelName: string;
  channelGroup: string;
  logoUrl?: Maybe<string>;
  resolution?: Maybe<string>;
  audio?: Maybe<string>;
  pinnedAt: DateTime;
  position?: Maybe<Int>;
}

/**
 * Scans request the provider's streams, so a backend must stay within the connections of the account. 429:
 * too soon after the last one; `errors` may hold "cooldownRemaining: 42s". PROVIDER_REFUSES_SERVER: only the
 * viewer's device reaches the provider.
 */
export interface ChannelHealthCalls {
  /** A sample of every category, one category, or all that is known without a new scan. */
  'GET /playlists/:id/channels/health': {
    query: {
      mode?: 'sample' | 'all';
      samplePerCategory?: Int;
      category?: string;
      page?: Int;
      limit?: Int;
      forceRefresh?: 'true';
    };
    data: ChannelScan;
  };
  'GET /playlists/:id/channels/:index/health': { query: { deep?: 'true' }; data: ChannelHealth };
  'GET /playlists/:id/channels/categories': { data: ChannelCategories };
  'GET /playlists/:id/channels/health/history': { query: { days?: Int }; data: ChannelHistory };
  /** 400: nothing is found. */
  'GET /playlists/:id/channels/search': {
    query: { q: string; limit?: Int };
    data: { results: ChannelHit[] };
  };

  /** In the order of the viewer. */
  'GET /playlists/:id/pinned-channels': { data: { channels: PinnedChannel[] } };
  'POST /playlists/:id/pinned-channels': { body: Omit<PinnedChannel, 'pinnedAt' | 'position'>; status: 201 };
  'DELETE /playlists/:id/pinned-channels/:index': object;
  /** All of them, from 0 on. */
  'PATCH /playlists/:id/pinned-channels/reorder': {
    body: { order: readonly { channelIndex: Int; position: Int }[] };
  };
}
