/*
 * Pins how bitrates and probe answers turn into display text, including numeric strings,
 * unreadable values, failed probes and no answer.
 */
import { expect, it } from 'vitest';
import { formatBitrate, readStreamProbe } from './read_stream_probe.ts';

// 999_999 is still below the Mbps border, so it is divided by 1000 and rounds up to "1000 kbps".
// 1500 gives 1.5, which rounds to 2.
it.each([
  [2_500_000, '2.5 Mbps'],
  ['4200000', '4.2 Mbps'],
  [999_999, '1000 kbps'],
  [1500, '2 kbps'],
  [999, '999 bps'],
  ['fast', '0 bps'],
  [undefined, null],
])('writes %s bits per second as "%s"', (bits, text) => expect(formatBitrate(bits)).toBe(text));

it('shows what an analysis holds, and the message of one that failed', () => {
  const analysis = { videoCodec: 'h264', videoFps: 25, audioCodec: 'aac', audioChannelLayout: 'stereo' };
  // `health` is a string here instead of an object, so the status falls back to "unknown".
  expect(readStreamProbe({ available: true, health: 'odd', analysis })).toEqual({
    isAvailable: true,
    status: 'unknown',
    responseMs: null,
    resolution: null,
    bitrate: null,
    video: 'h264 · 25fps',
    audio: 'aac (stereo)',
  });
  expect(readStreamProbe({ message: 'Busy' })).toEqual({ isAvailable: false, message: 'Busy' });
  expect(readStreamProbe(null)).toEqual({ isAvailable: false, message: null });
});
