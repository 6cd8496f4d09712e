import { beforeEach, expect, it, vi } from 'vitest';
import { SoundOutput } from './sound_output.ts';

beforeEach(() => void vi.useFakeTimers());

it('looks for a sound device that has disappeared, and for none where there never was one', () => {
  const command = vi.fn(async () => null);
  const sound = new SoundOutput({ command });
  sound.follow('null');
  vi.advanceTimersByTime(60_000);
  expect(command).not.toHaveBeenCalled();

  sound.follow('pulse');
  for (const searches of [1, 2, 3]) {
    sound.follow('null');
    vi.advanceTimersByTime(5000);
    expect(command).toHaveBeenCalledTimes(searches);
  }
  sound.follow('pulse');
  vi.advanceTimersByTime(60_000);
  expect(command).toHaveBeenCalledTimes(3);
});
