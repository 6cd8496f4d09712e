import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ServicesProvider } from '../services_context.ts';
import { useNetworkImage } from './use_network_image.ts';

it('shows a picture that failed once the network is back', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let isOnline = false;
  const images = { peek: () => null, load: async () => (isOnline ? '/images/poster.webp' : null) };
  const { result } = renderHook(
    () => useNetworkImage('http://pictures.example/1.jpg', { width: 100, height: 150, fit: 'cover' }),
    { wrapper: ({ children }) => <ServicesProvider value={{ images }}>{children}</ServicesProvider> },
  );
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(result.current.place).toBeNull();
  isOnline = true;
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(result.current.place).toBe('/images/poster.webp');
});
