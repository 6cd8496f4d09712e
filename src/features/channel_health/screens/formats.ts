/*
 * Turns scan figures and stream properties into the colours and short texts that the views show.
 * The functions are pure, and the absent values they provide for become a dash, a null or the
 * colour for unknown.
 */
import type { ChannelStatus, StreamAnalysis } from '../services/records.ts';

export const STATUS_COLOURS: Record<ChannelStatus, string> = {
  up: '#06d6a0',
  slow: '#ffb627',
  down: '#ef476f',
  unknown: '#7e84a3',
};
/**
 * Null shares the colour of "unknown".
 */
export const statusColour = (status: ChannelStatus | null) => STATUS_COLOURS[status ?? 'unknown'];
/**
 * Both limits are inclusive: 90 is up, 89.9 and 70 are slow, 69.9 is down.
 */
export const scoreColour = (percent: number | null) =>
  STATUS_COLOURS[percent === null ? 'unknown' : percent >= 90 ? 'up' : percent >= 70 ? 'slow' : 'down'];
/** Null where the backend sends no counts. */
export const percentOf = (part: number, total: number) => (total < 1 ? null : (part * 100) / total);

/**
 * 850.7 gives "850ms", cut and not rounded; 1500 gives "1.5s".
 */
export const formatScanDuration = (ms: number) =>
  ms < 1000 ? `${Math.trunc(ms)}ms` : `${(ms / 1000).toFixed(1)}s`;
/**
 * Zero is treated like null and shows the dash.
 */
export const formatLatency = (ms: number | null) => (ms ? formatScanDuration(ms) : '-');

/**
 * 800 gives "800 bps", 128000 gives "128 Kbps" and 2500000 gives "2.5 Mbps".
 */
export function formatBitrate(bitsPerSecond: number) {
  if (bitsPerSecond > 999_999) return `${(bitsPerSecond / 1e6).toFixed(1)} Mbps`;
  return bitsPerSecond < 1000 ? `${bitsPerSecond} bps` : `${Math.round(bitsPerSecond / 1000)} Kbps`;
}

const CODEC_NAMES = new Map([
  ['h264', 'H.264'],
  ['hevc', 'H.265 (HEVC)'],
  ['h265', 'H.265 (HEVC)'],
  ['ac3', 'AC3 (Dolby)'],
  ['eac3', 'EAC3 (Dolby+)'],
  ['opus', 'Opus'],
]);
/**
 * The lookup ignores case; a codec outside the map is shown in capitals, so "vp9" becomes "VP9".
 */
export const codecDisplayName = (codec: string) =>
  CODEC_NAMES.get(codec.toLowerCase()) ?? codec.toUpperCase();

/**
 * A layout text wins over the count. Otherwise 6 and 7 channels read "5.1", 8 or more "7.1", and 4
 * reads "4ch".
 */
export function audioChannelLabel({ audioChannelLayout, audioChannels }: StreamAnalysis) {
  if (audioChannelLayout) return audioChannelLayout;
  if (audioChannels === null) return '-';
  if (audioChannels >= 6) return audioChannels >= 8 ? '7.1' : '5.1';
  return audioChannels === 2 ? 'Stereo' : audioChannels === 1 ? 'Mono' : `${audioChannels}ch`;
}

/**
 * Needs both dimensions to be present and not zero, or else falls back to the label.
 */
export const videoResolutionText = ({ videoWidth, videoHeight, videoResolutionLabel }: StreamAnalysis) =>
  videoWidth && videoHeight ? `${videoWidth}x${videoHeight}` : (videoResolutionLabel ?? '-');
