import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FrameLimit } from './frame_limit.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const FULL = 1920 * 1080;
const FRAME_MS = 40;

/** Plays a film of 25 frames a second on a page that takes so many bytes a second. */
function playOn(bytesPerSecond: number) {
  const start = Date.now();
  const fullAt: number[] = [];
  const limit = new FrameLimit(() => {
    if (limit.scaleOf(FULL) === 1) fullAt.push(Date.now() - start);
  });
  let freeFrames = 2;
  let isFreeAt = 0;
  /** Returns how many of the frames have arrived, and their size. */
  const play = (seconds: number) => {
    let arrived = 0;
    const pixels = () => FULL * limit.scaleOf(FULL) ** 2;
    for (let frame = 0; frame < seconds * 25; frame++) {
      vi.advanceTimersByTime(FRAME_MS);
      limit.count(freeFrames === 0, pixels());
      if (freeFrames === 0) continue;
      arrived++;
      freeFrames--;
      isFreeAt = Math.max(isFreeAt, Date.now()) + (pixels() * 4000) / bytesPerSecond;
      setTimeout(() => freeFrames++, isFreeAt - Date.now());
    }
    return { perSecond: arrived / seconds, height: Math.round(1080 * limit.scaleOf(FULL)) };
  };
  return { play, limit, fullAt };
}

it.each([
  ['keeps up', 1000e6, 1080],
  ['takes 120 MB a second', 120e6, 720],
  ['takes 60 MB a second', 60e6, 540],
])('a page that %s gets frames that it can take', (_, bytesPerSecond, height) => {
  const { play, limit } = playOn(bytesPerSecond);
  play(10);
  expect(play(4)).toEqual({ perSecond: 25, height });
  limit.close();
});

it('tries the full size again after pauses of 1, 5 and 25 minutes', () => {
  const { play, limit, fullAt } = playOn(120e6);
  play(32 * 60);
  expect(fullAt.map((ms) => Math.floor(ms / 60_000))).toEqual([1, 6, 31]);
  limit.close();
});

it('takes neither an opening nor a pause for a slow page', () => {
  const { play, limit } = playOn(120e6);
  for (let opening = 0; opening < 5; opening++) {
    expect(play(3).height).toBe(1080);
    if (opening % 2) limit.restart();
    else vi.advanceTimersByTime(5000);
  }
  limit.close();
});
