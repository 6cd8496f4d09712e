/*
 * Runs the person pages inside the signed-in app and checks how they recover and update. `weather`
 * makes chosen requests fail, wait or give a set answer, and `clear` lifts this again. The tests
 * then look at headings, regions and buttons, as a viewer would.
 */
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { AskAgain } from '#core/ask_again.ts';
import { castOf, film } from '#local-services/world.ts';

const { person: star } = castOf(film(0))[0]!;

type Services = Awaited<ReturnType<typeof renderSignedIn>>['services'];
/**
 * The link carries a placeholder name, so a heading with the star's name proves that the data has
 * loaded.
 */
const openStar = ({ titleLinks }: Services) =>
  act(async () => void titleLinks.open('person', { tmdbId: star.tmdbId, name: 'Not loaded yet' }));
/**
 * Several buttons may match, and the first one is pressed.
 */
const press = async (name: string | RegExp) =>
  fireEvent.click((await screen.findAllByRole('button', { name }))[0]!);
const reply = (data: object) => ({ status: 200, body: JSON.stringify({ success: true, data }) });

it('recovers from a start without a token, on the person and on the shared films', async () => {
  const { services, weather } = await renderSignedIn(<div />);
  const failWithoutToken = async (open: () => unknown) => {
    // The token is missing until the message has appeared. Restoring it earlier could let the page
    // load before the failure is seen.
    const token = vi.spyOn(services.session, 'currentAccessToken').mockReturnValue(null);
    await open();
    await screen.findByText('Sign in to see this page.');
    token.mockRestore();
  };
  await failWithoutToken(() => openStar(services));
  // It asks again by itself.
  await screen.findByRole('heading', { name: star.name, level: 1 });
  await screen.findByRole('region', { name: 'Duos' });

  await failWithoutToken(() => press(/^With /));
  // With the token back, the server error has to show a different message from the one for signing
  // in.
  weather.on('/explorer/shared-films', { status: 500 });
  await press('Retry');
  await screen.findByText('The films could not be loaded.');
  weather.clear();
  await press('Retry');
  await screen.findByRole('heading', { name: /^Films together [1-9]/ });
});

it('completes the page of a person whom only TMDB has described, and keeps it until then', async () => {
  const { services, weather } = await renderSignedIn(<div />);
  // With this request failing, the page still gets its name but has no "Duos" region.
  weather.on('/filmography', { status: 503 });
  await openStar(services);
  const name = () => screen.findByRole('heading', { name: star.name, level: 1 });
  await name();
  expect(screen.queryByRole('region', { name: 'Duos' })).toBeNull();
  // The repeated request is held until it has arrived, then fails with 503. The name must survive
  // this failure, and the region appears once `clear` lets a later attempt through.
  const silence = weather.hold('/3/person/', { status: 503 });
  AskAgain.endAllPauses();
  await silence.arrived;
  silence.release();
  await name();
  weather.clear();
  await screen.findByRole('region', { name: 'Duos' });
});

// The last value is the number of pictures left in the row. One is expected when matching
// completed and the second response arrived, and none otherwise.
it.each([
  ['completed', true, 1],
  ['completed', false, 0],
  ['cancelled', true, 0],
])('ends the checking marks when matching is %s (second response: %s)', async (status, isAnswered, marks) => {
  // Only the phone layout lists every credit.
  vi.stubGlobal('innerWidth', 390);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { services, weather } = await renderSignedIn(<div />);
  // A real response serves as the base, so it has to be fetched before the method is replaced
  // below.
  const loaded = (await services.explorerService.fetchActorFilmography(star.tmdbId))!;
  const withFilm = (flags: object) => ({
    ...loaded,
    topRatedFilms: [],
    filmography: [
      {
        ...loaded.filmography[0]!,
        tmdbId: 5,
        title: 'Nowhere Else',
        isAvailableInPlaylist: false,
        ...flags,
      },
    ],
  });
  // Keeps the `resolve` function outside the promise, so that the test decides when matching ends.
  let endMatching = () => {};
  const matching = new Promise<void>((resolve) => {
    endMatching = resolve;
  });
  // The original method is bound before the spy takes its place; calling `services.http.get`
  // inside the mock would call the mock itself.
  const send = services.http.get.bind(services.http);
  vi.spyOn(services.http, 'get').mockImplementation(async (path, options) => {
    if (path.includes('matching-progress')) await matching;
    return send(path, options);
  });
  weather.on('/explorer/matching-progress', reply({ status }));
  const fetch = vi.spyOn(services.explorerService, 'fetchActorFilmography');
  fetch.mockResolvedValue(withFilm({ isChecking: true }));

  await openStar(services);
  await press(/^Also in: Nowhere Else/);
  const row = within(screen.getByRole('button', { name: /^Looking in your playlist/ }));
  // The second response must be set before matching ends, because the end triggers the new
  // request. Null stands for no answer.
  fetch.mockResolvedValue(isAnswered ? withFilm({ isAvailableInPlaylist: true }) : null);
  endMatching();
  // The label has to go in all three cases, even without a new answer.
  await waitFor(() => expect(row.queryByLabelText('Looking in your playlist')).toBeNull());
  expect(row.queryAllByRole('img')).toHaveLength(marks);
});

it('lets the television filter follow the catalogue until the viewer has chosen one', async () => {
  const { services, weather } = await renderSignedIn(<div />, { launch: { isTelevision: true } });
  const { tmdbId, names } = film(0);
  // Both have the same id, but just the film is in the playlist, so a count of 1 shows that the
  // kind matters. The posters are needed because the television leaves out titles without one.
  const filmography = [
    { tmdbId, title: names.en, type: 'MOVIE', posterPath: '/film.jpg' },
    { tmdbId, title: 'A Series With The Same Id', type: 'TV', posterPath: '/series.jpg' },
  ];
  weather.on('/filmography', reply({ actor: { name: star.name }, filmography }));
  const chip = (name: RegExp, pressed: boolean) => screen.findByRole('button', { name, pressed });

  await openStar(services);
  await chip(/^In my playlist · 1$/, true);
  // With the films emptied nothing is at home, and the default filter moves to "All" with both
  // titles.
  act(() => services.films.reset());
  await chip(/^All · 2$/, true);
  await press('Series');
  await act(() => services.films.loadItems());
  // The count is back at 1 after loading, yet the filter stays on the viewer's choice.
  await chip(/^In my playlist · 1$/, false);
  await chip(/^Series$/, true);
});
