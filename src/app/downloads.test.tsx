import { expect, it, vi } from 'vitest';
import { MINUTE_MS } from '#core/days.ts';
import { renderSignedIn, restartApp } from './testing/render_signed_in.tsx';

it('loads a list that is old, or that the provider did not send at the start, as soon as it sends a download from it', async () => {
  const app = await renderSignedIn();
  await vi.waitFor(() => expect(app.services.films.isLoaded).toBe(true));
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * MINUTE_MS });
  app.weather.on('get_vod_streams', { status: 502 });
  const { services } = await restartApp(app);
  const { films, downloads } = services;
  await films.loadItems({ mode: 'swr' });
  await films.refreshItemsInBackground();
  expect([films.items.length > 0, films.isLoaded]).toEqual([true, false]);

  app.weather.clear();
  const receiving = vi.spyOn(downloads, 'receiving', 'get');
  const receive = (id: string) => {
    receiving.mockReturnValue({ id, kind: 'movie' } as never);
    downloads.refreshCompletedSet();
  };
  receive('a film');
  await vi.waitFor(() => expect(films.isLoaded).toBe(true));

  vi.setSystemTime(Date.now() + 11 * MINUTE_MS);
  app.embedded.provider.catalogue.renumber('exchange');
  const held = films.items;
  receive('another film');
  await vi.waitFor(() => expect(films.items).not.toBe(held));
});
