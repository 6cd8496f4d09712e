import { beforeEach, expect, it, vi } from 'vitest';
import { FrameLimit } from './frame_limit.ts';

beforeEach(() => void vi.useFakeTimers());

const FULL = 1920 * 1080;
const FRAME_MS = 40;

/** Plays a film of 25 frames a second on a page that takes so many bytes a second. Three frames may be on their way. */
function playOn(bytesPerSecond: number) {
  const start = Date.now();
  const fullAt: number[] = [];
  const limit = new FrameLimit(() => {
    if (limit.scaleOf(FULL) === 1) fullAt.push((Date.now() - start) / 1000);
  });
  const page = { bytesPerSecond };
  let onTheirWay = 0;
  let isWaiting = false;
  let isFreeAt = 0;
  let drawn = 0;
  const pixels = () => FULL * limit.scaleOf(FULL) ** 2;
  function send() {
    isWaiting = onTheirWay === 3;
    if (isWaiting) return;
    onTheirWay++;
    const [size, sentAt] = [pixels(), Date.now()];
    isFreeAt = Math.max(isFreeAt, sentAt) + (size * 4000) / page.bytesPerSecond;
    setTimeout(() => {
      onTheirWay--;
      drawn++;
      limit.noteDrawn(Date.now() - sentAt, size);
      if (isWaiting) send();
    }, isFreeAt - sentAt);
  }
  /** Returns how many frames have been drawn, and their size. */
  const play = (seconds: number) => {
    drawn = 0;
    for (let frame = 0; frame < seconds * 25; frame++) {
      vi.advanceTimersByTime(FRAME_MS);
      limit.count(isWaiting, pixels());
      send();
    }
    return { perSecond: Math.round(drawn / seconds), height: Math.round(1080 * limit.scaleOf(FULL)) };
  };
  return { play, limit, page, fullAt };
}

it.each([
  ['keeps up', 1000e6, 1080],
  ['takes 120 MB a second', 120e6, 720],
  ['takes 60 MB a second', 60e6, 540],
])('a page that %s gets frames that it can take', (_, bytesPerSecond, height) => {
  const { play } = playOn(bytesPerSecond);
  play(10);
  expect(play(4)).toEqual({ perSecond: 25, height });
});

it('gives the full size back within ten seconds when the machine is free again', () => {
  const { play, page } = playOn(60e6);
  expect(play(10).height).toBe(540);
  page.bytesPerSecond = 1000e6;
  expect(play(10).height).toBe(1080);
});

it('tries the full size ever more seldom on a page that takes almost enough', () => {
  const { play, fullAt } = playOn(150e6);
  play(30 * 60);
  const pauses = fullAt.map((at, index) => Math.round(at - (fullAt[index - 1] ?? 0)));
  expect(pauses).toEqual([10, 12, 20, 36, 68, 132, 260, 304, 304, 304, 304]);
});

it('takes neither an opening nor a pause for a slow page', () => {
  const { play, limit } = playOn(120e6);
  for (let opening = 0; opening < 5; opening++) {
    expect(play(3).height).toBe(1080);
    if (opening % 2) limit.restart();
    else vi.advanceTimersByTime(5000);
  }
});
