import { expect, it, onTestFinished, vi } from 'vitest';
import { startServices } from '../../index.ts';
import { filmCategories } from '../../provider/catalogue/categories.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';
import { castOf } from '../../world.ts';

// biome-ignore lint/suspicious/noExplicitAny: tests look into responses of all forms
type Json = any;

it('offers a profile nothing that it has hidden, and changes nothing for the others', async () => {
  const services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const address = services.settings.KORVELLO_DEMO_ADDRESS;
  const attic = await addTestPlaylist(call, demoPlaylist(address, { name: 'Attic', type: 'M3U' }));
  const home = await addTestPlaylist(call, demoPlaylist(address));
  const child = (await call('POST /profiles', { name: 'Kim' })).data.id;
  const as = (profileId: string | undefined) => async (path: string) => {
    const headers = { 'X-Playlist-Id': home, ...(profileId && { 'X-Profile-Id': profileId }) };
    return (await call(`GET ${path}`, undefined, headers)).data as Json;
  };
  const main = as(undefined);
  for (const playlistId of [home, attic])
    await vi.waitFor(async () => {
      await call('GET /explorer/all', undefined, { 'X-Playlist-Id': playlistId });
      const progress = await call('GET /explorer/matching-progress', undefined, {
        'X-Playlist-Id': playlistId,
      });
      expect(progress.data.status).toBe('COMPLETED');
    });

  /** Where the application chooses what it shows. */
  const offersOf = async (get: typeof main, similarTo: number): Promise<Json[]> => {
    const { heroes, trending, lists, forYou } = await get('/explorer/all');
    const picks = await get('/explorer/mood-pick?prompt=a+film');
    const similar = await get(`/explorer/item/tmdb_lookup_${similarTo}/similar?type=movie`);
    const community = await get('/explorer/community-trending');
    const rows = [...lists, forYou, picks, similar, community];
    return [...heroes, ...trending, ...rows.flatMap(({ items }: Json) => items)].filter(({ type }) =>
      /movie/i.test(type),
    );
  };
  const films = [...services.provider.catalogue.films()].filter(({ isAdult }) => !isAdult);
  const family = filmCategories.filter(({ name }) => /famil/i.test(name)).map(({ id }) => id);
  const isShown = (stream: (typeof films)[number]) => stream.categoryIds.some((id) => family.includes(id));
  const shown = new Set(films.filter(isShown).map(({ title }) => title.tmdbId));
  const { title: hidden } = films.find(({ title }) => !shown.has(title.tmdbId))!;

  // On a busy machine film data may miss their time at first. The list then stands in.
  await offersOf(main, hidden.tmdbId);
  const before = await offersOf(main, hidden.tmdbId);
  const categoryIds = filmCategories.flatMap(({ id }) => (family.includes(id) ? [] : String(id)));
  await call(`PUT /profiles/${child}/hidden-categories`, { playlistId: home, kind: 'movies', categoryIds });
  await call(
    'POST /favorites/stars',
    { starName: 'A', tmdbId: castOf(hidden)[0]!.person.tmdbId },
    { 'X-Profile-Id': child },
  );
  const get = as(child);
  const offers = await offersOf(get, hidden.tmdbId);
  // Rows recognise titles by their TMDB id or, where the list says none, by their English name.
  const list = await fetch(`${address}/player_api.php?username=demo&password=demo&action=get_vod_streams`);
  const rows: { tmdb: string | number; stream_id: string | number }[] = await list.json();
  const identified = new Set(rows.flatMap((row) => (row.tmdb ? Number(row.stream_id) : [])));
  const isListed = ({ tmdbId }: Json) =>
    films.some(
      (film) =>
        film.title.tmdbId === tmdbId &&
        (film.language === 'en' || identified.has(services.provider.catalogue.filmId(film))),
    );
  expect(offers.filter((item) => isListed(item) && !shown.has(item.tmdbId))).toEqual([]);
  const available = offers.filter((item) => item.isAvailableInPlaylist ?? item.streamId);
  expect(available.length).toBeGreaterThan(3);

  // The list fills up what film data leave of the home, with titles that stand nowhere else on it.
  const { heroes, trending } = await get('/explorer/all');
  const titles: Json[] = [...heroes, ...trending];
  expect([heroes.length, trending.length, new Set(titles.map(({ title }) => title)).size]).toEqual([
    5, 20, 25,
  ]);
  const own = titles.filter(({ tmdbId, type }) => !tmdbId && /movie/i.test(type));
  const shownIds = films.filter(isShown).map((film) => String(services.provider.catalogue.filmId(film)));
  expect(own.filter(({ streamId }) => !shownIds.includes(streamId))).toEqual([]);

  // What the viewer asks for shows it like a title that no playlist has, also those where it is not hidden.
  const path = `/explorer/item/tmdb_lookup_${hidden.tmdbId}`;
  expect((await get(path)).item).toMatchObject({ isAvailableInPlaylist: false, availablePlaylists: [] });
  expect((await get(`${path}/versions`)).versions).toEqual([]);
  const { filmography } = await get(`/explorer/actor/${castOf(hidden)[0]!.person.tmdbId}/filmography`);
  expect(filmography.find(({ tmdbId }: Json) => tmdbId === hidden.tmdbId)).toMatchObject({
    isAvailableInPlaylist: false,
  });

  expect((await main(path)).item.isAvailableInPlaylist).toBe(true);
  expect(await offersOf(main, hidden.tmdbId)).toEqual(before);
});
