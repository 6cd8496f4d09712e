/*
 * Turns the untyped answer of a stream probe into texts and numbers that a view can show directly.
 * The answer, its health and its analysis each fall back to an empty object, so a malformed part
 * leads to nulls and not to an exception. The codec and bitrate texts are then built from the
 * single fields.
 */
import { isObject, textOf, wholeNumberOf } from '#sources/catalogue/row_facts.ts';

export type StreamHealth =
  | { readonly isAvailable: false; readonly message: string | null }
  | {
      readonly isAvailable: true;
      readonly status: 'up' | 'slow' | 'down' | 'unknown';
      readonly responseMs: number | null;
      readonly resolution: string | null;
      readonly video: string | null;
      readonly audio: string | null;
      readonly bitrate: string | null;
    };

const STATUSES = ['up', 'slow', 'down'] as const;

export function readStreamProbe(answer: unknown): StreamHealth {
  const data = isObject(answer) ? answer : {};
  // Only the boolean true counts as available; 1 or "true" ends here. An empty message becomes
  // null.
  if (data.available !== true) return { isAvailable: false, message: textOf(data.message) || null };
  const health = isObject(data.health) ? data.health : {};
  const analysis = isObject(data.analysis) ? data.analysis : {};
  const { videoCodec, videoProfile, videoFps, audioCodec, audioChannelLayout, audioSampleRate } = analysis;
  // A response time of 0 also becomes null, because `||` drops it.
  return {
    isAvailable: true,
    status: STATUSES.find((status) => status === health.status) ?? 'unknown',
    responseMs: wholeNumberOf(health.responseTime) || null,
    resolution: textOf(analysis.videoResolutionLabel) || null,
    video: describe(videoCodec, videoProfile, videoFps, 'fps'),
    audio: describe(audioCodec, audioChannelLayout, audioSampleRate, 'Hz'),
    bitrate: formatBitrate(analysis.totalBitrate),
  };
}

/** "h264 (High) · 50fps" */
function describe(codec: unknown, details: unknown, rate: unknown, unit: string) {
  // Without a codec the whole text is null, even when details or a rate are known.
  if (!textOf(codec)) return null;
  return `${textOf(codec)}${textOf(details) ? ` (${details})` : ''}${textOf(rate) ? ` · ${rate}${unit}` : ''}`;
}

export function formatBitrate(value: unknown) {
  if ((value ?? null) === null) return null;
  // A value that is present but unreadable counts as 0 and gives "0 bps", while an absent one has
  // already returned null.
  const bits = wholeNumberOf(value) ?? 0;
  if (bits > 999_999) return `${(bits / 1_000_000).toFixed(1)} Mbps`;
  return bits < 1000 ? `${bits} bps` : `${Math.round(bits / 1000)} kbps`;
}
