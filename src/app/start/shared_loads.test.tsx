import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AskAgain } from '#core/ask_again.ts';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import { openDemoAccount, renderSignedIn } from '../testing/render_signed_in.tsx';

it('loads the favourites after a start without them, also while a page covers the first one', async () => {
  const account = await openDemoAccount();
  await account.call('POST /favorites/movies', { tmdbId: 603, title: 'Harbour' });
  account.weather.on('/favorites/vod', { status: 503 });
  const { services } = await renderSignedIn(null, { account });
  const { favourites, navigator } = services;
  await vi.waitFor(() => expect(favourites.hasFailed('titles')).toBe(true));
  act(() => void navigator.push(<p>A film</p>, fadeRoute));
  account.weather.clear();
  AskAgain.endAllPauses();
  await vi.waitFor(() => expect(favourites.isFavourite(603, 'movie')).toBe(true));
});
