import { expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { HomeSnapshot } from './home_snapshot.ts';

it.each([
  ['ann', 359, { hero: 1 }],
  ['ann', 360, null],
  ['ann', -1, null],
  ['child', 0, null],
])('gives %s the snapshot after a restart %i minutes later: %j', async (scope, minutes, expected) => {
  const platform = await createTestPlatform();
  onTestFinished(() => platform.dispose());
  vi.useFakeTimers({ toFake: ['Date'] });
  await new HomeSnapshot(platform.files).writeHomeSnapshot({ hero: 1 }, 'ann');
  vi.setSystemTime(Date.now() + minutes * 60_000);
  expect(await new HomeSnapshot(platform.files).readHomeSnapshot(scope)).toEqual(expected);
});
