/*
 * Lets the lists of an account fail at the start with status 503, then makes the backend answer
 * again and checks that the stores fill themselves.
 */
import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AskAgain } from '#core/ask_again.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import { openDemoAccount, renderSignedIn } from '../testing/render_signed_in.tsx';

it('loads what the viewer has saved after a start without it, also while a page covers the first one', async () => {
  const account = await openDemoAccount();
  await account.call('POST /favorites/movies', { tmdbId: 603, title: 'Harbour' });
  for (const place of ['/favorites/vod', '/bookmarks', '/watch-progress'])
    account.weather.on(place, { status: 503 });
  const { services } = await renderSignedIn(null, { account });
  const { favourites, bookmarks, watchProgress, navigator } = services;
  const failures = () => [favourites.hasFailed('titles'), bookmarks.state.kind === 'failed'];
  // The failures must have arrived before the weather clears, or a first load could succeed and no
  // repeat would be tested.
  await vi.waitFor(() => expect(failures()).toEqual([true, true]));
  act(() => void navigator.push(<p>A film</p>, fadeRoute));
  account.weather.clear();
  // Ends the waiting between attempts, so the repeats need not outlast a real pause.
  AskAgain.endAllPauses();
  await vi.waitFor(() => expect(favourites.isFavourite(603, 'movie')).toBe(true));
  await vi.waitFor(() => expect([bookmarks.state.kind, watchProgress.loaded]).toEqual(['ready', true]));
});
