/*
 * Feeds the reader from a plain table of properties, then from a player that knows nothing yet.
 */
import { expect, it } from 'vitest';
import { readStreamFacts } from './stream_facts.ts';

it('describes the stream by what the player knows of it so far', async () => {
  const known: Record<string, string> = {
    'video-params/w': '1920',
    'video-params/h': '1080',
    'video-format': 'h264',
    'estimated-vf-fps': '49.98',
    'audio-codec-name': 'aac',
    'audio-params/hr-channels': 'stereo',
    'audio-params/samplerate': '48000',
    'video-bitrate': '4000000',
    'audio-bitrate': '200000',
  };
  // The table has no container-fps, so the measured 49.98 is used and rounds to 50. The bitrate is
  // the sum 4,000,000 + 200,000, shown as 4.2 Mbps.
  expect(await readStreamFacts(async (property) => known[property] ?? null)).toEqual({
    resolution: '1920 × 1080',
    video: 'h264 · 50 fps',
    audio: 'aac (stereo) · 48000 Hz',
    bitrate: '4.2 Mbps',
  });
  const nothing = { resolution: null, video: null, audio: null, bitrate: null };
  expect(await readStreamFacts(async () => null)).toEqual(nothing);
});
