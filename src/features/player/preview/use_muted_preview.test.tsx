import { act } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { useMutedPreview } from './use_muted_preview.tsx';

type Preview = ReturnType<typeof useMutedPreview>;

function PreviewHolder({
  resolve,
  onRender,
}: {
  resolve: () => Promise<null>;
  onRender: (_: Preview) => void;
}) {
  const preview = useMutedPreview(resolve);
  onRender(preview);
  return preview.view;
}

async function open(connections: number) {
  const resolve = vi.fn(async () => null);
  const onRender = vi.fn<(_: Preview) => void>();
  await renderApp(<PreviewHolder resolve={resolve} onRender={onRender} />, {
    async prepare({ device, playlists }) {
      Object.assign(device, { performanceTier: 'high' });
      vi.spyOn(playlists, 'activeAccount', 'get').mockReturnValue({ id: 'home', connections });
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
      onTestFinished(() => void vi.useRealTimers());
    },
  });
  await act(() => vi.advanceTimersByTimeAsync(500));
  return { resolve, onRender };
}

it.each([
  [1, 0],
  [2, 1],
])('of an account with %i connections begins %i times', async (connections, times) => {
  const { resolve } = await open(connections);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(resolve).toHaveBeenCalledTimes(times);
});

it('does not begin after it has been released', async () => {
  const { resolve, onRender } = await open(2);
  await act(() => onRender.mock.lastCall![0].release());
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(resolve).not.toHaveBeenCalled();
});
