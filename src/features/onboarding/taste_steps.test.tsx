/*
 * Checks that taste picks and follows reach the right profile even when calls to the backend fail.
 * The tests make paths fail or lag through `weather`, and then read back what the backend holds.
 * The first and last tests click through rendered screens, while the two between call the stores
 * and services directly. Picks that were not confirmed wait in `unsentPicks`, and calling its
 * `send` tries them again.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import type { FollowEditor, FollowTileData } from '#features/agenda';
import { curatedFilmIds } from '#features/library';
import { TastePicks } from './stores/taste_picks.ts';

// Queries by role take seconds on these grids, and would stall the services that share this process.
const findTiles = () =>
  vi.waitFor(() => {
    // The result is a plain array taken once, so a test can click the same tile again by its index
    // after it has become pressed.
    const tiles = [...document.querySelectorAll('[aria-pressed="false"]')];
    expect(tiles).not.toHaveLength(0);
    return tiles;
  });
/**
 * A text can occur more than once on the screen; the last match is the one clicked.
 */
const tap = (text: string) => fireEvent.click(screen.getAllByText(text).at(-1)!);

it("saves a new profile's picks and follows for it alone, also after the wizard has closed", async () => {
  const { services, weather } = await renderSignedIn();
  const { profiles, profileLinks, favourites, favouritesService, http } = services;
  const activeId = http.currentProfileId;
  const { id } = (await profiles.createProfile('Robin'))!;
  // `TastePicks` ignores a failure of its first, shorter request and asks for the whole list, so
  // both have to fail before there is anything to retry.
  weather.on('/favorites/curated', { status: 500 });
  await act(async () => void profileLinks.openTasteWizard(services, id));
  const retry = await screen.findByText(services.texts.t('common.retry'));
  weather.clear();
  fireEvent.click(retry);

  const tiles = await findTiles();
  // The eleventh click goes over the limit of `MOST_PICKS` and must change nothing.
  for (const tile of tiles.slice(0, 11)) fireEvent.click(tile);
  expect(screen.getByText('10 picked')).toBeTruthy();
  // Clicking tiles 3 to 9 again takes seven of the ten picks back, which leaves three, the fewest
  // that the film step accepts.
  for (const tile of tiles.slice(3, 10)) fireEvent.click(tile);
  weather.on('/favorites/movies', { lateMs: 700 });
  weather.on('/favorites/movies', { reset: true, times: 1 });
  tap('Continue');
  // Throwing makes `waitFor` try again, so each round skips one step until the last is on the
  // screen.
  await vi.waitFor(() => {
    if (screen.queryByText(/Step 4 of 4/)) return;
    tap('Skip');
    throw new Error('There are more steps');
  });
  fireEvent.click(await screen.findByText('Benfica'));
  tap('Continue');

  const follows = async (client: typeof http) => JSON.stringify((await client.get('/follows')).json());
  const robin = http.forProfile(id);
  const picked = async () =>
    ((await robin.get('/favorites/vod')).json() as { data: { movies: { data: object[] } } }).data.movies.data;
  await vi.waitFor(async () => {
    // One of the three calls is reset and does not stop the others, so two films arrive before the
    // resend.
    expect(await picked()).toHaveLength(2);
    expect(await follows(robin)).toContain('externalId');
  });
  // The call of one pick was lost.
  await services.unsentPicks.send();
  expect(await picked()).toHaveLength(3);
  // From here on the profile in use is checked: it has no new follow, no new favourite, and is
  // still the active one.
  expect(await follows(http)).not.toContain('externalId');
  expect((await favouritesService.getVodFavourites()).movie).toEqual([]);
  expect([http.currentProfileId, favourites.favouriteFilms]).toEqual([activeId, []]);
});

it('keeps the picks that the backend refuses for now, and sends them to their profile later', async () => {
  const { services, weather } = await renderSignedIn();
  const { profiles, unsentPicks, actAsProfile, http } = services;
  const { id } = (await profiles.createProfile('Robin'))!;
  const { taste, services: own } = actAsProfile(id);
  const [benfica] = (await services.discovery.searchFollows('Benfica')).value!;
  weather.on('/favorites/movies', { status: 503 });
  weather.on('/follows', { status: 503 });
  const picks = new TastePicks(taste);
  const [film, other] = await taste.service.getCuratedItems(curatedFilmIds, 'movie');
  picks.save('movie', [film!, other!]);
  // The second save drops `other`, which must leave the unsent picks as well, or the later resend
  // would bring it back.
  picks.save('movie', [film!]);
  // `follow` reads only the key, request and badge of a tile, so this partial one is enough.
  picks.follow(
    [{ key: 'benfica', request: benfica } as FollowTileData],
    (own as { followEditor: FollowEditor }).followEditor,
  );
  await picks.saved;
  // The backend still refuses here, and a failed resend must not lose the picks.
  await unsentPicks.send();

  weather.clear();
  await unsentPicks.send();
  const robin = http.forProfile(id);
  const { data } = (await robin.get('/favorites/vod')).json() as { data: { movies: { data: object[] } } };
  expect(data.movies.data).toEqual([expect.objectContaining({ title: film!.title })]);
  expect(JSON.stringify((await robin.get('/follows')).json())).toContain(benfica!.externalId);
  expect(services.platform.preferences.keys().filter((key) => key.startsWith('unsent'))).toEqual([]);
});

it('sends no pick whose answer was lost once the viewer has taken it away again', async () => {
  const { services } = await renderSignedIn();
  const { favourites, followEditor, unsentPicks, favouritesService, discovery, http } = services;
  const [film] = await favouritesService.getCuratedItems(curatedFilmIds, 'movie');
  const [benfica] = (await discovery.searchFollows('Benfica')).value!;
  await favourites.addFavouriteItem(film!);
  const follow = await followEditor.follow(benfica!);
  // Stands for a lost answer: the backend has the film, yet it is still listed as unsent.
  unsentPicks.keep(http.currentProfileId, [film!]);
  // A wizard may not have known the profile yet.
  unsentPicks.keep(null, [film!, benfica!]);
  // Taking a pick away must clear it both under its profile and under null, or `send` would add it
  // again.
  await Promise.all([favourites.toggleVodFavourite(film!), followEditor.unfollow(follow!)]);
  await unsentPicks.send();
  expect((await favouritesService.getVodFavourites()).movie).toEqual([]);
  expect(JSON.stringify((await http.get('/follows')).json())).not.toContain(benfica!.externalId);
});

it('adds at most five teams on a television, and says when they are saved', async () => {
  const { services } = await renderSignedIn(null, { launch: { isTelevision: true } });
  let isSaved: Promise<boolean | undefined> | undefined;
  await act(async () => {
    // The promise is kept and not awaited here, because it settles only after Finish has been
    // tapped below.
    isSaved = services.agendaLinks.openTvTeamsSetup(services);
  });
  for (const tile of (await findTiles()).slice(0, 6)) fireEvent.click(tile);
  tap('Finish');
  expect(await isSaved).toBe(true);
  expect(await services.favouritesService.getFavouriteTeams()).toHaveLength(5);
});
