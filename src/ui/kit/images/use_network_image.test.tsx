/*
 * Checks how `useNetworkImage` deals with a picture that does not load at first: it keeps asking
 * while the page is visible, and a closed connection does not count as a missing picture.
 * `renderPicture` mounts the hook with a `NetworkImages` of its own, so no test inherits what
 * another learned there. It also turns on fake timers, which the tests advance by hand.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { Failure } from '#platform/contract.ts';
import { setHostKnown } from '#platform/known_host.ts';
import { AppNavigator } from '../navigation/navigator.ts';
import { ServicesProvider } from '../services_context.ts';
import { decodedImageLimits, NetworkImages } from './network_images.ts';
import { useNetworkImage } from './use_network_image.ts';

function renderPicture(prepareImage: () => Promise<string | null>) {
  vi.useFakeTimers();
  const limits = decodedImageLimits({ isTvDevice: false, performanceTier: 'high' });
  const services = { images: new NetworkImages({ prepareImage }, limits), navigator: new AppNavigator() };
  return renderHook(
    () => useNetworkImage('http://pictures.example/1.jpg', { width: 100, height: 150, fit: 'cover' }),
    { wrapper: ({ children }) => <ServicesProvider value={services}>{children}</ServicesProvider> },
  );
}

it('asks for a missing picture with growing pauses, only while its page is in front, and shows it at last', async () => {
  // The real value holds until `show` sets another.
  const hidden = vi.spyOn(document, 'hidden', 'get');
  const show = (isVisible: boolean) =>
    act(() => {
      hidden.mockReturnValue(!isVisible);
      // Changing the value alone tells nobody. Listeners learn of it through this event.
      document.dispatchEvent(new Event('visibilitychange'));
    });
  let place: string | null = null;
  const prepareImage = vi.fn(async () => place);
  const { result } = renderPicture(prepareImage);
  await act(() => vi.advanceTimersByTimeAsync(0));
  await act(() => vi.advanceTimersByTimeAsync(HOUR_MS));
  expect(prepareImage.mock.calls.length).toBeGreaterThan(10);
  // Fewer than 40 calls in an hour means pauses of about 90 seconds or more on average.
  expect(prepareImage.mock.calls.length).toBeLessThan(40);
  show(false);
  // Starts the count again, so that it has only the calls made while the page is hidden.
  prepareImage.mockClear();
  await act(() => vi.advanceTimersByTimeAsync(HOUR_MS));
  expect(prepareImage).not.toHaveBeenCalled();
  expect(result.current.place).toBeNull();

  place = '/images/poster.webp';
  show(true);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(result.current.place).toContain(place);
});

it('does not take a picture for missing because the host restarts', async () => {
  const connection = {};
  setHostKnown(connection, false);
  const prepareImage = vi.fn(async () => '/images/poster.webp');
  prepareImage.mockRejectedValueOnce(new Failure('closed'));
  const { result } = renderPicture(prepareImage);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  // Undefined means that it still loads, where null would mean that there is no picture.
  expect(result.current.place).toBeUndefined();
  setHostKnown(connection, true);
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(result.current.place).toContain('/images/poster.webp');
});
