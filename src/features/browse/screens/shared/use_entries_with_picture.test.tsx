import { act, render } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { decodedImageLimits, NetworkImages } from '#kit/images/network_images.ts';
import { ServicesProvider } from '#kit/services_context.ts';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useEntriesWithPicture } from './use_entries_with_picture.ts';

const Names = ({ entries }: { entries: readonly HubEntry[] }) =>
  useEntriesWithPicture(entries)
    .map(({ title }) => title)
    .join();

it.each([
  ['leaves out titles whose picture is gone, until it comes', 'a,gone,b', 'a,b', 'a,gone,b'],
  ['keeps all while none loads', 'gone,gone too', 'gone,gone too', 'gone,gone too'],
])('%s', async (_, titles, shown, shownLater) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let isBack = false;
  const prepareImage = async (address: string) => (isBack || !address.startsWith('gone') ? address : null);
  const limits = decodedImageLimits({ isTvDevice: false, performanceTier: 'high' });
  const entries = titles.split(',').map((title) => ({ title, posterUrl: title, tmdbId: null }) as HubEntry);
  const { container } = render(
    <ServicesProvider value={{ images: new NetworkImages({ prepareImage }, limits) }}>
      <Names entries={entries} />
    </ServicesProvider>,
  );
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(container.textContent).toBe(shown);
  isBack = true;
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(container.textContent).toBe(shownLater);
});
