import { expect, it, onTestFinished } from 'vitest';
import { FILM_ROWS, FILMS } from '#text/testing/real_films.ts';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, openTestAccount } from '../../testing.ts';
import { serveRealFilms } from './real_film_server.ts';

it('identifies the films of a list with the names that providers use', async () => {
  const films = await serveRealFilms();
  const services = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false },
    tmdb: films.tmdb,
  });
  onTestFinished(async () => {
    await services.close();
    await films.close();
  });
  const { call } = await openTestAccount(services, 'ada@example.org');
  await addTestPlaylist(call, films.playlist);
  const found = await Promise.all(
    FILM_ROWS.map(async ({ name }, at) => {
      const { data } = await call(`GET /explorer/item/${at + 1}?type=movie`);
      return [name, data?.item.tmdbId ?? null];
    }),
  );
  expect(found).toEqual(FILM_ROWS.map(({ name, film }) => [name, film && FILMS[film].id]));
});
