import { expect, it, vi } from 'vitest';
import { GuideTurns } from './guide_turns.ts';

it('asks for one channel at a time, the latest first and those of the background last', async () => {
  vi.useFakeTimers();
  const turns = new GuideTurns();
  const startedAt = Date.now();
  const asked: [string, number][] = [];
  let hasLeft = false;
  const ask = (channel: string, isBackground = false) =>
    turns.run(
      async () => asked.push([channel, Date.now() - startedAt]),
      () => hasLeft,
      isBackground,
    );
  void ask('first');
  void ask('collected', true);
  void ask('above');
  void ask('in view');
  await vi.advanceTimersByTimeAsync(2000);
  expect(asked).toEqual([
    ['first', 0],
    ['in view', 200],
    ['above', 400],
    ['collected', 600],
  ]);
  // The viewer chose another playlist, or the provider has had enough.
  const left = [ask('gone'), ask('gone')];
  hasLeft = true;
  await vi.advanceTimersByTimeAsync(0);
  expect(await Promise.all(left)).toEqual([null, null]);
  expect(asked).toHaveLength(4);
});
