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

it('does not begin after it has been released', async () => {
  const resolve = vi.fn(async () => null);
  const onRender = vi.fn<(_: Preview) => void>();
  await renderApp(<PreviewHolder resolve={resolve} onRender={onRender} />, {
    async prepare({ device }) {
      Object.assign(device, { performanceTier: 'high' });
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
      onTestFinished(() => void vi.useRealTimers());
    },
  });
  await act(() => vi.advanceTimersByTimeAsync(500));
  await act(() => onRender.mock.lastCall![0].release());
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(resolve).not.toHaveBeenCalled();
});
