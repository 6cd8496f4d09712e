/*
 * Plays channels made of scripted streams on a simulated device, under fake timers, and checks
 * which streams were opened and what the viewer ends up with. The function given to `deviceWith`
 * maps a stream number to its kind, and `device.opens` holds the numbers in the order of opening.
 * The first two tests collect mismatches in `wrong`, so one run shows every failing mixture or
 * outage.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { channelOf, deviceWith, STREAM_KINDS, type StreamKind } from '../testing/mixed_streams.ts';

beforeEach(() => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval', 'performance', 'Date'],
  });
  // The application has run for an hour.
  vi.advanceTimersByTime(3_600_000);
});

/** Much quicker than `advanceTimersByTimeAsync`. */
async function seconds(count: number) {
  for (let time = 0; time < count; time += 0.5) {
    vi.advanceTimersByTime(500);
    // Lookups and openings are chains of promises. These turns let them advance before the next
    // half second of timers, which would otherwise run ahead of them.
    for (let turn = 0; turn < 20; turn++) await Promise.resolve();
  }
}

/** All mixtures of up to three streams, the heaviest first. */
const mixtures = STREAM_KINDS.flatMap((first) => [
  [first],
  ...STREAM_KINDS.flatMap((second) => [
    [first, second],
    ...STREAM_KINDS.map((third) => [first, second, third]),
  ]),
]);
const plays = (kind: StreamKind) => kind === 'good' || kind === 'slow';

it.each([
  ['phone', false],
  ['television', true],
])('plays a channel on a %s whenever one of its streams does', async (_, isTvDevice) => {
  const wrong: string[] = [];
  for (const kinds of mixtures) {
    const device = deviceWith((streamId) => kinds[streamId - 1]!, isTvDevice);
    const page = await device.watch(channelOf(1, kinds));
    await seconds(100);
    // Stream numbers start at 1, so 0 stands for an error or no page and leaves `kind` undefined.
    // With 404 and good, opens of 1, 2 give `kinds[1]`, which is good.
    const last = page?.view.errorMessage === null ? device.opens.at(-1)! : 0;
    const kind = kinds[last - 1];
    // One that is too heavy stays when there is nothing lighter, and on televisions.
    const mayStay = kind === 'heavy' && (isTvDevice || !kinds.slice(last).some(plays));
    // When nothing can play, an error is right, but a silent stream without one would leave the
    // viewer waiting forever.
    const isRight = kinds.some(plays) ? kind && (plays(kind) || mayStay) : kind !== 'silent';
    // Only what was left early, for the sake of a lighter one, has a second turn.
    const mostTurns = (each: StreamKind) => (isTvDevice || each === '404' || each === 'no link' ? 1 : 2);
    const hasRepeated = kinds.some(
      (each, at) => device.opens.filter((streamId) => streamId === at + 1).length > mostTurns(each),
    );
    // A dead stream says nothing about the network.
    const hasCeiling = !kinds.includes('heavy') && device.qualityCeiling.tier !== null;
    if (!isRight || (kind && hasRepeated) || hasCeiling) wrong.push(`${kinds}: ${kind}, ${device.opens}`);
    page?.dispose();
  }
  expect(wrong).toEqual([]);
});

it.each([
  ['phone', false],
  ['television', true],
])('shows the same quality as before on a %s after a short outage', async (_, isTvDevice) => {
  const wrong: string[] = [];
  for (const outage of [4, 6, 8, 10, 12, 14, 16, 18]) {
    const device = deviceWith(() => 'good', isTvDevice);
    const channel = channelOf(1, ['good', 'good', 'good']);
    const page = await device.watch(channel);
    await seconds(30);
    device.provider.isAway = true;
    await seconds(outage);
    device.provider.isAway = false;
    await seconds(20);
    const isBack = page?.view.errorMessage === null && device.opens.every((streamId) => streamId === 1);
    // Coming back on another stream is wrong even if it plays, and so is remembering the first one
    // as failed.
    if (!isBack || device.failedStreams.has(1)) wrong.push(`${outage} s: ${device.opens}`);
    page?.dispose();
  }
  expect(wrong).toEqual([]);
});

it.each<[string, StreamKind[], StreamKind[], number[]]>([
  ['in full HD after two whose first stream is dead', ['silent', 'good'], ['good', 'good'], [20]],
  [
    'in full HD after two of which a portal gives only SD',
    ['no link', 'no link', 'good'],
    ['good', 'good', 'good'],
    [20],
  ],
  [
    'in SD after two on a line that carries nothing else',
    ['silent', 'silent', 'good'],
    ['silent', 'silent', 'good'],
    [22],
  ],
])('opens a channel %s', async (_case, before, kinds, expected) => {
  // The three channels share this device, so what it learns on the first two shapes the third.
  // Stream 22 is at index 2 of `kinds`.
  const device = deviceWith((streamId) => (streamId < 20 ? before : kinds)[streamId % 10]!, false);
  for (const channel of [channelOf(0, before), channelOf(10, before), channelOf(20, kinds)]) {
    // Emptied for each channel, so the final check sees the third one alone: a single opening,
    // with no detour through a dead stream.
    device.opens.length = 0;
    const page = await device.watch(channel);
    await seconds(60);
    page?.dispose();
  }
  expect(device.opens).toEqual(expected);
});
