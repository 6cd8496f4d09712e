import { act, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { KnownTitle } from '#core/titles.ts';
import { openMoodResults } from '#features/mood';
import { demoPlaylist } from '#local-services/testing.ts';
import { renderSignedIn } from './testing/render_signed_in.tsx';

const WITHOUT_FILM_DATA = { embedded: { hasFilmData: () => false } };

/** A child's profile: of all categories of films, it sees those for the family. */
it.each([
  // The languages of the names by which a film is recognised if the list does not say its TMDB id.
  ['film data', {}, ['en']],
  ['an own list', WITHOUT_FILM_DATA, ['en', 'fr', 'es', 'pt', 'ar']],
  ['a portal', { demo: { type: 'MAC_PORTAL' } }, ['en']],
  ['a backend that ignores hidden categories', {}, ['en']],
] as const)('offers nothing that the viewer hides, with %s', async (name, options, languages) => {
  const { services, embedded, weather, call } = await renderSignedIn(null, options);
  const { films, hiddenCategories, homeFeed, catalogueMatcher, explorerService } = services;
  if (name.startsWith('a backend')) weather.on('/hidden-categories', { status: 503 });
  onTestFinished(homeFeed.start());
  await films.loadMissing();
  await films.waitForFreshItems();
  await vi.waitFor(() => expect(films.categories.length).toBeGreaterThan(9));
  const others = films.categories.filter((category) => !/famil/i.test(category.name));
  const ids = others.map(({ id }) => id);
  await hiddenCategories.setCategoriesHidden('movies', ids, true);

  const { catalogue } = embedded.provider;
  const hidden = hiddenCategories.current.movies;
  const listed = [...catalogue.films()].filter((stream) => {
    const film = films.byId(catalogue.filmId(stream));
    const isRecognised = film?.tmdbId || languages.some((language) => language === stream.language);
    return film && isRecognised && !stream.isAdult;
  });
  const shown = new Set(
    listed.flatMap(({ title, categoryIds }) =>
      categoryIds.every((id) => hidden.has(`${id}`)) ? [] : title.tmdbId,
    ),
  );
  const hiddenFilms = listed.filter(({ title }) => !shown.has(title.tmdbId));
  const offeredHidden = (titles: readonly KnownTitle[]) =>
    titles.filter(({ kind, tmdbId, item }) =>
      hiddenFilms.some(
        (stream) =>
          kind === 'movie' &&
          (tmdbId ? stream.title.tmdbId === tmdbId : String(catalogue.filmId(stream)) === item?.id),
      ),
    );

  await homeFeed.loadFeed({ force: true });
  await vi.waitFor(() => {
    const { heroes, trending, forYou, lists } = homeFeed.feed!;
    const rows = [...lists, homeFeed.communityTrending, ...(homeFeed.becauseYouWatched ?? [])];
    const home = [...heroes, ...trending, ...forYou, ...rows.flatMap((row) => row?.items ?? [])];
    expect(home.length).toBeGreaterThan(4);
    expect(offeredHidden(home)).toEqual([]);
  });

  // On a busy machine film data may miss their time at first. The list then stands in, and its best titles are hidden.
  await call('GET /explorer/mood-pick?prompt=a%20film');
  act(() => void openMoodResults(services, 'a film', services.device));
  await screen.findByRole('button', { name: 'Other ideas' });
  const texts = screen.getAllByRole('button').flatMap((button) => [...button.querySelectorAll('*')]);
  const names = new Set(texts.map(({ textContent }) => textContent));
  expect(hiddenFilms.filter(({ title, language }) => names.has(title.names[language]))).toEqual([]);

  const { title, language } = hiddenFilms[0]!;
  const { tmdbId, year } = title;
  const link = { kind: 'movie', title: title.names[language], year, tmdbId } as const;
  expect(catalogueMatcher.find(link).status).not.toBe('listed');
  expect(catalogueMatcher.find({ ...link, isOwn: true }).status).toBe('listed');
  if (options === WITHOUT_FILM_DATA) return;
  const similar = await explorerService.getSimilarItems(`tmdb_lookup_${tmdbId}`, 'movie');
  expect(offeredHidden(catalogueMatcher.shown(similar))).toEqual([]);
  // Another playlist of the household has it, too.
  const { settings } = embedded;
  const attic = demoPlaylist(settings.KORVELLO_DEMO_ADDRESS, { name: 'Attic', type: 'M3U' });
  await call('POST /playlists?pre_validated=1', { ...attic, preValidated: true });
  act(() => void services.titleLinks.open('title', link));
  await screen.findByRole('button', { name: 'Remind me' });
  expect(screen.queryByRole('button', { name: 'Watch' })).toBeNull();
});
