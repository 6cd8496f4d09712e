/*
 * Renders small components inside the signed-in app and checks which name and artwork they show.
 * The first test reads what the embedded services already know and then follows the explorer
 * service from detail to stored feed. The second holds TMDB back and feeds its data in by hand, to
 * see when a visible title may change and when it must wait.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { film } from '#local-services/world.ts';
import { type NamedTitle, useHeroName, useShownTitle } from './index.ts';

const { tmdbId, names, originalLanguage, posterPath, backdropPath } = [1, 2, 3, 4, 5]
  .map(film)
  .find((title) => title.year < 2020)!;

/**
 * Prints the hooks' results as JSON, so that the test can compare whole objects.
 */
function Tile({ id }: { id: number }) {
  const title = { kind: 'movie', tmdbId: id, title: 'Own', listedName: 'Own', posterUrl: 'own.jpg' } as const;
  const shown = {
    ...useShownTitle(title, { isWide: true }),
    withoutLogo: useHeroName(title, { backdrops: [], logos: [], posters: [] }),
  };
  return <p data-testid={id}>{JSON.stringify(shown)}</p>;
}

it('gives tiles and pages what the embedded services know of a title', async () => {
  const { services, playlistId } = await renderSignedIn([tmdbId, 1].map((id) => <Tile key={id} id={id} />));
  const shown = (id: number) => JSON.parse(screen.getByTestId(id).textContent);
  // The services answer after the first render, so the comparison is repeated until it holds.
  await vi.waitFor(() => {
    const [backdropUrl, posterUrl] = [backdropPath, posterPath].map((path) =>
      expect.stringContaining(path.replace('.jpg', '')),
    );
    // With no logos to show, the hero name is expected in the film's original language, while the
    // tile's name is English.
    const withoutLogo = names[originalLanguage];
    expect(shown(tmdbId)).toEqual({
      backdropUrl,
      posterUrl,
      name: names.en,
      label: names.en,
      withoutLogo,
    });
    // The services know nothing of id 1, so the title's own name and poster stay.
    const own = { backdropUrl: null, posterUrl: 'own.jpg' };
    expect(shown(1)).toEqual({ ...own, name: 'Own', label: 'Own', withoutLogo: 'Own' });
  });

  const { explorerService } = services;
  // A null detail makes the destructuring throw, which `waitFor` takes as a reason to try again.
  await vi.waitFor(async () => {
    const { item, images } = (await explorerService.fetchTmdbItemDetail(tmdbId, 'movie'))!;
    expect(item).toMatchObject({
      title: names.en,
      item: { playlistId },
      trailerUrl: expect.any(String),
      isAvailableInPlaylist: true,
    });
    expect(
      [item.cast[0]!.profileUrl, images!.logos[0]].every((url) => services.artworkUrls.isTmdbImageUrl(url)),
    ).toBe(true);
  });
  const feed = await explorerService.fetchExplorerAll();
  expect(feed.heroes[0]).toMatchObject({ isAvailableInPlaylist: true, logoUrl: expect.any(String) });
  explorerService.keepFeed(feed);
  // `keepFeed` is not awaited, so the cache is read until the lists come back.
  await vi.waitFor(async () =>
    expect((await explorerService.readExplorerCache())?.lists).toEqual(feed.lists),
  );
});

/** TMDB's name of it comes late. */
const LATE = {
  kind: 'movie',
  tmdbId: 12,
  title: 'Own',
  listedName: 'Own',
  year: null,
  posterUrl: 'own.jpg',
} as const;
/**
 * Has just its playlist item to be recognised by, until `identify` links that to TMDB id 12.
 */
const WITHOUT_ID = { ...LATE, tmdbId: null, item: { playlistId: 'home', id: '1' } };

function Shown({ title, isPage = false }: { title: NamedTitle; isPage?: boolean }) {
  return <p data-testid={isPage ? 'page' : 'tile'}>{JSON.stringify(useShownTitle(title, { isPage }))}</p>;
}

/**
 * Each click moves one step: 0 shows the tile alone, 1 adds the page, 2 removes the page and gives
 * the tile a new key, which mounts it afresh.
 */
function TileAndPage({ title }: { title: NamedTitle }) {
  const [opened, open] = useState(0);
  return (
    <>
      <Shown key={opened < 2 ? 'tile' : 'drawn again'} title={title} />
      {opened === 1 && <Shown title={title} isPage />}
      <button type="button" onClick={() => open(opened + 1)} />
    </>
  );
}

it.each([
  ['with a TMDB id', LATE],
  ['without one', WITHOUT_ID],
])('replaces name and poster of a title %s at once when TMDB answers late', async (_, title) => {
  const { services } = await renderSignedIn(<TileAndPage title={title} />, {
    prepare: async ({ shownTitles }) => {
      // This load never settles, so TMDB's names arrive only through the `learn` and
      // `learnDetails` calls below.
      vi.spyOn(shownTitles, 'load').mockReturnValue(new Promise(() => {}));
    },
  });
  const { shownTitles } = services;
  const shown = (where: string) => JSON.parse(screen.getByTestId(where).textContent);
  const own = { name: 'Own', label: 'Own', posterUrl: 'own.jpg', backdropUrl: null };
  // A screen reader cannot wait.
  expect(shown('tile')).toMatchObject({ name: null, label: 'Own' });
  // The name stays null for a moment in case a better one comes, then falls back to the title's
  // own.
  await vi.waitFor(() => expect(shown('tile')).toEqual(own));
  fireEvent.click(screen.getByRole('button'));
  // The page starts with what its tile shows.
  expect(shown('page')).toEqual(own);

  // The name alone, from a list without posters, has to wait for the poster.
  act(() => {
    // Identifying comes first, because what is learnt next is filed under the TMDB id and the
    // title without one could not find it.
    shownTitles.identify([{ ...title, tmdbId: LATE.tmdbId }]);
    shownTitles.learn([{ ...LATE, title: 'Late', posterUrl: null }]);
  });
  expect([shown('tile'), shown('page')]).toEqual([own, own]);
  act(() => shownTitles.learnDetails(LATE, { title: 'Late', poster_path: '/late.jpg' }));
  const late = { ...own, name: 'Late', label: 'Late', posterUrl: expect.stringContaining('late') };
  expect([shown('tile'), shown('page')]).toEqual([late, late]);
  expect(shownTitles.asSeen(title).name).toBe('Late');

  act(() => shownTitles.learnDetails(LATE, { title: 'Later', poster_path: '/late.jpg' }));
  // Nothing changes while the viewer looks at it.
  expect([shown('tile').name, shown('page').name]).toEqual(['Late', 'Late']);
  // The second click remounts the tile, which then takes up the name learnt in the meantime.
  fireEvent.click(screen.getByRole('button'));
  expect(shown('tile').name).toBe('Later');
});
