/*
 * Restarts the application while the provider refuses its film list, then checks that a download
 * under way makes the list load.
 */
import { expect, it, vi } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import { renderSignedIn, restartApp } from './testing/render_signed_in.tsx';

it('loads a list that the provider did not send at the start as soon as it sends a download from it', async () => {
  const app = await renderSignedIn();
  await vi.waitFor(() => expect(app.services.films.isLoaded).toBe(true));
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * MINUTE_MS });
  app.weather.on('get_vod_streams', { status: 502 });
  const { services } = await restartApp(app);
  const { films, downloads } = services;
  await films.loadItems({ mode: 'swr' });
  await films.refreshItemsInBackground();
  // The films on show were known before the restart. After the 502 they do not count as loaded,
  // and that is the state the download must end.
  expect([films.items.length > 0, films.isLoaded]).toEqual([true, false]);

  app.weather.clear();
  vi.spyOn(downloads, 'receiving', 'get').mockReturnValue({ id: 'a film', kind: 'movie' } as never);
  downloads.refreshCompletedSet();
  await vi.waitFor(() => expect(films.isLoaded).toBe(true));
});
