/*
 * Runs the preview hook inside the rendered app with scripted players and a faked clock, and
 * checks when it asks for an address and when its view goes away. A small holder component hands
 * each render's result to a mock, whose last call is the hook's current state. The shared set-up
 * lets 500 ms pass, less than the hook's delay of 800 ms, so each test starts before the preview
 * does.
 */
import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { ScriptedPlayers } from '../testing/test_page.ts';
import { useMutedPreview } from './use_muted_preview.tsx';

type Preview = ReturnType<typeof useMutedPreview>;

function PreviewHolder({
  resolve,
  onRender,
}: {
  resolve: () => Promise<string | null>;
  onRender: (_: Preview) => void;
}) {
  const preview = useMutedPreview(resolve);
  onRender(preview);
  return preview.view;
}

async function open(connections: number, address: string | null = null) {
  const resolve = vi.fn(async () => address);
  const onRender = vi.fn<(_: Preview) => void>();
  await renderApp(<PreviewHolder resolve={resolve} onRender={onRender} />, {
    async prepare({ device, playlists, platform }) {
      vi.spyOn(platform, 'createPlayer').mockImplementation(new ScriptedPlayers().createPlayer);
      // The hook previews nothing on a device of another tier, so without this the tests that
      // expect no call would prove nothing.
      Object.assign(device, { performanceTier: 'high' });
      vi.spyOn(playlists, 'activeAccount', 'get').mockReturnValue({ id: 'home', connections });
      // Only the timeouts are faked; promises and other clocks keep running as usual.
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    },
  });
  await act(() => vi.advanceTimersByTimeAsync(500));
  return { resolve, onRender };
}

// A single connection is left to real playback, so the address is not even asked for.
it.each([
  [1, 0],
  [2, 1],
])('of an account with %i connections begins %i times', async (connections, times) => {
  const { resolve } = await open(connections);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(resolve).toHaveBeenCalledTimes(times);
});

it('ends after half a minute, and does not begin again', async () => {
  const { resolve, onRender } = await open(2, 'http://tv.example/1');
  const isShown = () => onRender.mock.lastCall![0].view !== null;
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(isShown()).toBe(true);
  // The clock now stands at about 31.5 seconds, past the 0.8 of the delay and the 30 of the
  // longest preview.
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect(isShown()).toBe(false);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(isShown()).toBe(false);
  expect(resolve).toHaveBeenCalledOnce();
});

it('does not begin after it has been released', async () => {
  const { resolve, onRender } = await open(2);
  await act(() => onRender.mock.lastCall![0].release());
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(resolve).not.toHaveBeenCalled();
});
