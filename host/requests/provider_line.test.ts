import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { COUNTED_MS, ProviderLines } from './provider_line.ts';

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

/** A download that reports what happens to it. */
function download(line: ReturnType<ProviderLines['of']>) {
  const state = { now: 'reading', leave: () => {} };
  const end = new AbortController();
  void line
    .download(end.signal, () => {
      state.now = 'waiting';
    })
    .then((reader) => {
      Object.assign(state, { now: 'reading', leave: reader.leave });
      reader.signal.addEventListener('abort', () => {
        state.now = 'interrupted';
      });
    });
  return state;
}

it('gives the only connection to players first, then to downloads, then to probes', async () => {
  const lines = new ProviderLines();
  const line = lines.of({ id: 'one', connections: 1 });
  const probe = line.probe()!;
  const first = download(line);
  await vi.advanceTimersByTimeAsync(0);
  expect([probe.signal.aborted, first.now, line.probe()]).toEqual([true, 'reading', null]);

  const film = line.watch();
  expect(first.now).toBe('interrupted');
  const second = download(line);
  // Another channel: the download must not slip in between.
  film.leave();
  await vi.advanceTimersByTimeAsync(COUNTED_MS / 2);
  const channel = line.watch();
  await vi.advanceTimersByTimeAsync(2 * COUNTED_MS);
  expect(second.now).toBe('waiting');
  channel.leave();
  await vi.advanceTimersByTimeAsync(COUNTED_MS);
  expect(second.now).toBe('reading');
});

it('holds nobody up on other accounts, or while connections are left', async () => {
  const lines = new ProviderLines();
  const several = lines.of({ id: 'several', connections: 2 });
  lines.of({ id: 'one' }).watch();
  several.watch().leave();
  const channel = several.watch();
  const running = download(several);
  await vi.advanceTimersByTimeAsync(0);
  expect([running.now, channel.signal.aborted]).toEqual(['reading', false]);
  several.watch();
  expect(running.now).toBe('interrupted');
});
