import { act, fireEvent, screen, within } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { curatedFilmIds, curatedPeopleIds, FavouriteSearch } from '#features/library';
import { backendTitle } from '#features/metadata';
import { fadeRoute } from '#kit/navigation/routes.tsx';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { showFavouritesScreen } from './index.ts';
import { MeScreen } from './screens/me_screen.tsx';
import { MyFavouritesPage } from './screens/my_favourites_page.tsx';

const SMALL = { embedded: { provider: { entries: 600 } } };

async function openSearchFor(kind: 'movie' | 'actor') {
  const app = await renderSignedIn(null, SMALL);
  const { favourites, favouritesService } = app.services;
  const [item] = await favouritesService.getTrending(kind);
  await favourites.addFavouriteItem(item!);
  void showFavouritesScreen(app.services, kind);
  fireEvent.change(await screen.findByRole('textbox', { name: 'Search…' }), {
    target: { value: item!.title },
  });
  const heart = await screen.findByRole('button', { name: `Favourite: ${item!.title}`, pressed: true });
  return { ...app, favourites, item: item!, heart };
}

it('offers Undo only after a removal that succeeded, and never adds the title twice', async () => {
  const { favourites, weather, item, heart } = await openSearchFor('movie');
  weather.on('/favorites/movies', { method: 'DELETE', status: 503, times: 1 });
  fireEvent.click(heart);
  await screen.findByText(/could not be saved/);
  expect([screen.queryByText('Undo'), heart.getAttribute('aria-pressed')]).toEqual([null, 'true']);

  fireEvent.click(heart);
  const undo = await screen.findByRole('button', { name: 'Undo' });
  await favourites.addFavouriteItem(item);
  fireEvent.click(undo);
  await screen.findByText('Favourite restored');
  expect(favourites.favouriteFilms).toHaveLength(1);
});

it('reloads the calendar after a change', async () => {
  const { services, heart } = await openSearchFor('movie');
  const load = vi.spyOn(services.calendar, 'loadCalendarEvents');
  fireEvent.click(heart);
  await screen.findByRole('button', { name: 'Undo' });
  await vi.waitFor(() => expect(load).toHaveBeenCalledWith({ force: true }));
});

it('keeps a star and says so', async () => {
  const { favourites, heart } = await openSearchFor('actor');
  fireEvent.click(heart);
  await screen.findByText(/Stars cannot be removed/);
  expect(favourites.favoriteActors).toHaveLength(1);
});

it('shows a failed list as a failure, and removes a team after asking', async () => {
  const { services, weather, call } = await renderSignedIn(null, SMALL);
  const team = { id: '1', teamName: 'Harbour FC', sport: 'FOOTBALL', league: 'First', teamLogo: undefined };
  expect([
    await services.favourites.addFavouriteTeam(team),
    await services.favourites.addFavouriteTeam(team),
  ]).toEqual([true, false]);
  weather.on('trending?type=team', { status: 503 });
  void showFavouritesScreen(services);
  await within(await screen.findByRole('tabpanel')).findByRole('button', { name: 'Try again' });
  fireEvent.click(screen.getByRole('button', { name: 'Remove Harbour FC' }));
  fireEvent.click(await screen.findByRole('button', { name: 'Remove' }));
  await vi.waitFor(async () => expect((await call('GET /favorites/teams')).data.teams).toEqual([]));
});

it.each(['late', 'refused'])('gives no number for a list whose answer is %s', async (answer) => {
  const account = await openDemoAccount(SMALL);
  if (answer === 'late') account.weather.hold('/bookmarks');
  else account.weather.on('/bookmarks', { status: 404 });
  const { services } = await renderSignedIn(null, { account });
  const pages = {} as ComponentProps<typeof MeScreen>;
  act(() => void services.navigator.push(<MeScreen {...pages} pages={{}} />, fadeRoute));
  await screen.findByRole('button', { name: /– Watch later/ });
  screen.getByRole('button', { name: /0 Favourites/ });
});

it('keeps the results of the latest search when responses overtake each other', async () => {
  const respond = new Map<string, () => void>();
  const search = new FavouriteSearch({
    searchVod: (title) =>
      new Promise((resolve) =>
        respond.set(title, () => resolve([backendTitle({ id: '1', title, kind: 'movie' })])),
      ),
    searchFavouriteTeams: async () => [],
  });
  const searches = ['har', 'harbour'].map((query) => search.searchVodFavourites(query, 'movie'));
  for (const query of ['harbour', 'har']) respond.get(query)!();
  await Promise.all(searches);
  expect(search.state).toMatchObject({ status: 'done', searchResults: [{ title: 'harbour' }] });
});

it('fills the pickers in the demo', async () => {
  const { services } = await renderSignedIn(null, SMALL);
  const { favouriteSuggestions } = services;
  expect((await favouriteSuggestions.loadPicksRail()).map(({ kind }) => kind[0]).join('')).toBe(
    'mms'.repeat(8),
  );
  expect(await favouriteSuggestions.loadCuratedItems(curatedFilmIds, 'movie')).toHaveLength(60);
  expect((await favouriteSuggestions.loadCuratedItems(curatedPeopleIds, 'person'))?.length).toBeGreaterThan(
    9,
  );
});

it('lists the favourite channels of a playlist without film data beside its films, and adds where each is found', async () => {
  const { services } = await renderSignedIn(<MyFavouritesPage />, {
    embedded: { ...SMALL.embedded, hasFilmData: () => false },
  });
  const { liveTv, liveTuner, favourites, destinations } = services;
  await screen.findByText('No favourite channel yet');
  await liveTv.loadChannels();
  const channel = liveTv.channels[0]!;
  await act(() => liveTv.toggleLiveFavourite(channel));
  const tune = vi.spyOn(liveTuner, 'tune').mockResolvedValue('opened');
  fireEvent.click(await screen.findByRole('button', { name: channelDisplayName(channel) }));
  expect(tune).toHaveBeenCalledWith(channel, { channels: [channel] });

  const ferry = backendTitle({ id: '70', tmdbId: 70, kind: 'movie', title: 'The Ferry' });
  await act(() => favourites.addFavouriteItem(ferry));
  const open = vi.spyOn(destinations, 'open').mockReturnValue(undefined as never);
  screen.getByRole('button', { name: channelDisplayName(channel) });
  for (const [tab, place] of [
    ['Channels · 1', 'liveTv'],
    ['Films · 1', 'movies'],
  ]) {
    fireEvent.click(await screen.findByRole('button', { name: tab! }));
    fireEvent.click(screen.getByRole('button', { name: 'Add a favourite' }));
    expect(open).toHaveBeenLastCalledWith(place);
  }
});
