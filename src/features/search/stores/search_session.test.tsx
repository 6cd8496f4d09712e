import { expect, it, onTestFinished, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { film } from '#local-services/world.ts';
import { Failure } from '#platform/contract.ts';
import { SearchSession } from './search_session.ts';

it('finds a film of a portal in a category that nobody has opened', async () => {
  const { services } = await renderSignedIn(null, { demo: { type: 'MAC_PORTAL' } });
  const { films, series, liveTv, portal } = services;
  // The session waits for lists before it waits for the provider's search.
  await Promise.all([films, series, liveTv].map((list) => list.loadItems()));
  await films.waitForFreshItems();
  const { films: all } = (await portal.loadPortalVodPage('*', 500))!;
  // The backend takes a long name for a wish.
  const wanted = all.find(({ id, name }) => !films.byId(id) && name.split(' ').length > 4)!;

  // The portal's answer does not wait for the backend's.
  let fail = (_: Failure) => {};
  const answer = new Promise<never>((_, reject) => {
    fail = reject;
  });
  vi.spyOn(services.explorerService, 'smartSearch').mockReturnValueOnce(answer);
  const session = new SearchSession(services);
  onTestFinished(session.start());
  const awaited = new Set<string | null>();
  session.subscribe(() => awaited.add(session.state.awaited));
  session.onQueryChanged(wanted.name);
  await vi.waitFor(() => expect(session.state.results.movies.map(({ id }) => id)).toContain(wanted.id));
  expect(session.state.phase).toBe('searching');
  fail(new Failure('unavailable'));
  await vi.waitFor(() => expect(session.state).toMatchObject({ phase: 'settled', awaited: null }));
  expect(awaited).toContain('provider');
});

it('finds a film that a list without TMDB ids names only in a language that it hardly uses', async () => {
  const { services } = await renderSignedIn(null, { demo: { type: 'M3U' } });
  await services.films.waitForFreshItems();
  const { en, es } = film(54).names;
  const session = new SearchSession(services);
  onTestFinished(session.start());
  session.onQueryChanged(en);
  await vi.waitFor(() => expect(session.state.results.movies).toMatchObject([{ title: es }]));
});
