import type { DateTime, Int, Maybe } from './contract.ts';

export interface DemoChannel {
  id: string;
  name: string;
  category: string;
  url: string;
}
export interface PlayingDevice {
  deviceName?: Maybe<string>;
  deviceId?: Maybe<string>;
  streamName?: Maybe<string>;
  startedAt?: Maybe<DateTime>;
}
export interface EpisodeSegments {
  intro?: Maybe<Segment>;
  recap?: Maybe<Segment>;
  outro?: Maybe<Segment>;
}
export interface Segment {
  startSec: number;
  endSec: number;
}

/**
 * What a device needs while it plays. It opens the provider's streams itself; a backend only gives the
 * addresses, and only to devices that have no login of the active playlist.
 */
export interface StreamCalls {
  'GET /player/live/stream-url/:id': { data: { streamUrl: string } };
  /** `ext` is the container, such as "mkv". */
  'GET /player/vod/stream-url/:id': { query: { ext?: string }; data: { streamUrl: string } };
  'GET /player/series/stream-url/:id': { query: { ext?: string }; data: { streamUrl: string } };
  /** `start` is written as "2026-03-09:20-05" in the provider's own time, `duration` in minutes. */
  'GET /player/live/timeshift-url/:id': {
    query: { start: string; duration: Int };
    data: { streamUrl: string };
  };
  /** Whether a channel that does not play is down for everybody. `responseTime` is in milliseconds. */
  'GET /player/live/stream-probe/:id': {
    data: {
      available: boolean;
      message?: Maybe<string>;
      health: { status: 'up' | 'slow' | 'down'; responseTime: Int };
      analysis: {
        videoResolutionLabel?: Maybe<string>;
        videoCodec?: Maybe<string>;
        videoProfile?: Maybe<string>;
        videoFps?: Maybe<number>;
        audioCodec?: Maybe<string>;
        audioChannelLayout?: Maybe<string>;
        audioSampleRate?: Maybe<Int>;
        totalBitrate?: Maybe<Int>;
      };
    };
  };
  'POST /player/report-stream-error': { body: { streamId: Int; errorType: string } };
  /** Channels of the demo provider, for viewers without a playlist. */
  'GET /player/demo/channels': { data: { channels: DemoChannel[] } };

  /**
   * Announces that this device begins to play, so that the household does not exceed what its subscription
   * allows. `force` says that the viewer has been asked and goes on. Another device counts as playing while
   * it pings.
   */
  'POST /player/stream-sentrel': {
    body: {
      playlistId: string;
      streamType: 'live' | 'movie';
      streamId: Int | null;
      streamName: string;
      categoryId: string | null;
      force: boolean;
    };
    data: { conflict: boolean; activeDevice: PlayingDevice | null };
  };
  'DELETE /player/stream-sentrel': { body: { playlistId: string } };
  /** Sent every minute. */
  'PUT /player/stream-sentrel/ping': { body: { playlistId: string } };
  /** What this device plays now belongs to the profile of the request. */
  'PUT /player/stream-sentrel/profile': object;

  /** In seconds from the beginning of the episode. Without a segment there is nothing to skip. */
  'GET /intro-segments': {
    query: { tmdbId: Int; season: Int; episode: Int };
    data: { segments: EpisodeSegments };
  };
}
