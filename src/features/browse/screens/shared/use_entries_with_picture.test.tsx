/*
 * Checks which titles the hook keeps while some pictures fail to load, and again once they all
 * load. Each case renders the hook through a small component that joins the titles into one text,
 * with a faked image loader and with film data offered or not. Fake timers carry it from the first
 * result to the later one.
 */
import { act, render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { Offers } from '#core/services/offers.ts';
import { decodedImageLimits, NetworkImages } from '#kit/images/network_images.ts';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { ServicesProvider } from '#kit/services_context.ts';
import type { HubEntry } from '../../hub_data/hub.ts';
import { useEntriesWithPicture } from './use_entries_with_picture.ts';

const Names = ({ entries }: { entries: readonly HubEntry[] }) =>
  useEntriesWithPicture(entries)
    .map(({ title }) => title)
    .join();

class FilmData extends Offers {
  constructor(isOffered: boolean) {
    super();
    this.replace(new Set(isOffered ? ['filmData'] : []));
  }
}

it.each([
  // the titles, their TMDB id, film data, what is shown, and what is shown once all pictures load
  ['leaves out titles whose picture is gone, until it comes', 'a,gone,b', null, false, 'a,b', 'a,gone,b'],
  ['keeps all while none loads', 'gone,gone too', null, false, 'gone,gone too', 'gone,gone too'],
  ['keeps what film data may have a picture of', 'a,gone,b', 1, true, 'a,gone,b', 'a,gone,b'],
  ['trusts no id without film data', 'a,gone,b', 1, false, 'a,b', 'a,gone,b'],
])('%s', async (_, titles, tmdbId, hasFilmData, shown, shownLater) => {
  vi.useFakeTimers();
  let isBack = false;
  // Null means that no picture came. Titles double as poster addresses, so "gone" and "gone too"
  // fail until `isBack` is set, while "a" and "b" load from the start.
  const prepareImage = async (address: string) => (isBack || !address.startsWith('gone') ? address : null);
  const limits = decodedImageLimits({ isTvDevice: false, performanceTier: 'high' });
  const entries = titles.split(',').map((title) => ({ title, posterUrl: title, tmdbId }) as HubEntry);
  const { container } = render(
    <ServicesProvider
      value={{
        images: new NetworkImages({ prepareImage }, limits),
        offers: new FilmData(hasFilmData),
        navigator: new AppNavigator(),
      }}
    >
      <Names entries={entries} />
    </ServicesProvider>,
  );
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(container.textContent).toBe(shown);
  isBack = true;
  // Nothing renders the component anew from outside, so the later text can only come from the
  // hook's own retries, which this minute leaves time for.
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(container.textContent).toBe(shownLater);
});
