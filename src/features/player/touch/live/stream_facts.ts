/*
 * Builds short texts about the playing stream from player properties, and sums up the state of
 * playback in one word. The properties are requested together, and each text is null while its
 * main property is missing. The status needs no property, as it comes from the page's view and the
 * buffering flag.
 */
import type { PlayerView } from '../../page/player_view.ts';

export interface StreamFacts {
  readonly resolution: string | null;
  readonly video: string | null;
  readonly audio: string | null;
  readonly bitrate: string | null;
}

/** Reads what the player knows of the stream that it plays. `get` returns a property of libmpv. */
export async function readStreamFacts(
  get: (property: string) => Promise<string | null>,
): Promise<StreamFacts> {
  // Names and properties match by position. The rest element takes all after the eighth, so a new
  // property that is not a bitrate belongs before the last two, in both lists.
  const [width, height, video, ownFps, measuredFps, audio, channels, sampleRate, ...bitrates] =
    await Promise.all(
      [
        'video-params/w',
        'video-params/h',
        'video-format',
        'container-fps',
        'estimated-vf-fps',
        'audio-codec-name',
        'audio-params/hr-channels',
        'audio-params/samplerate',
        'video-bitrate',
        'audio-bitrate',
      ].map(get),
    );
  // The container's rate wins, and the measured one steps in when it is missing or 0. If neither
  // is a number the result is NaN, which fails `fps > 0` and leaves the rate out.
  const fps = Math.round(Number(ownFps) || Number(measuredFps));
  // An unknown rate adds 0, so the sum can cover video or audio alone.
  const bits = bitrates.reduce((sum, rate) => sum + (Number(rate) || 0), 0);
  return {
    resolution: width && height ? `${width} × ${height}` : null,
    video: video ? `${video}${fps > 0 ? ` · ${fps} fps` : ''}` : null,
    audio: audio
      ? `${audio}${channels ? ` (${channels})` : ''}${Number(sampleRate) ? ` · ${sampleRate} Hz` : ''}`
      : null,
    bitrate: bits > 0 ? formatBitrate(bits) : null,
  };
}

export function streamStatus(
  { errorMessage, hasStalled, isReconnecting, isLoading }: PlayerView,
  isBuffering: boolean,
) {
  // An error or a stall outranks loading: a stalled stream that is reconnecting is still "down".
  if (errorMessage !== null || hasStalled) return 'down';
  return isReconnecting || isLoading || isBuffering ? 'slow' : 'up';
}

function formatBitrate(bits: number) {
  if (bits > 999_999) return `${(bits / 1_000_000).toFixed(1)} Mbps`;
  return bits < 1000 ? `${bits} bps` : `${Math.round(bits / 1000)} kbps`;
}
