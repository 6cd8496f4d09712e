import { act, fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { film } from '#local-services/world.ts';
import { useHeroName, useResolvedArtwork, useShownTitle } from './index.ts';

const { tmdbId, names, originalLanguage, year, posterPath, backdropPath } = [1, 2, 3, 4, 5]
  .map(film)
  .find((title) => title.year < 2020)!;

function Tile({ id }: { id: number }) {
  const request = { tmdbId: id, kind: 'movie', imageUrl: 'own.jpg' } as const;
  const title = { kind: 'movie', tmdbId: id, title: 'Own', listedName: 'Own', posterUrl: 'own.jpg' } as const;
  const shown = {
    ...useResolvedArtwork(request),
    ...useShownTitle(title),
    withoutLogo: useHeroName(title, { backdrops: [], logos: [], posters: [] }),
  };
  return <p data-testid={id}>{JSON.stringify(shown)}</p>;
}

it('gives tiles and pages what the embedded services know of a title', async () => {
  const { services, playlistId } = await renderSignedIn([tmdbId, 1].map((id) => <Tile key={id} id={id} />));
  const shown = (id: number) => JSON.parse(screen.getByTestId(id).textContent);
  await vi.waitFor(() => {
    const [imageUrl, posterUrl] = [backdropPath, posterPath].map((path) =>
      expect.stringContaining(path.replace('.jpg', '')),
    );
    const withoutLogo = names[originalLanguage];
    expect(shown(tmdbId)).toEqual({
      imageUrl,
      posterUrl,
      year,
      name: names.en,
      label: names.en,
      withoutLogo,
    });
    const own = { imageUrl: 'own.jpg', posterUrl: 'own.jpg', year: null };
    expect(shown(1)).toEqual({ ...own, name: 'Own', label: 'Own', withoutLogo: 'Own' });
  }, 10_000);

  const { explorerService } = services;
  await vi.waitFor(async () => {
    const { item, images } = await explorerService.fetchTmdbItemDetail(tmdbId, 'movie');
    expect(item).toMatchObject({
      title: names.en,
      item: { playlistId },
      trailerUrl: expect.any(String),
      isAvailableInPlaylist: true,
    });
    expect(
      [item!.cast[0]!.profileUrl, images!.logos[0]].every((url) => services.artworkUrls.isTmdbImageUrl(url)),
    ).toBe(true);
  }, 10_000);
  const feed = await explorerService.fetchExplorerAll();
  expect(feed.heroes[0]).toMatchObject({ isAvailableInPlaylist: true, logoUrl: expect.any(String) });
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
  posterUrl: null,
} as const;

function Shown({ isPage = false }) {
  return <p data-testid={isPage ? 'page' : 'tile'}>{JSON.stringify(useShownTitle(LATE, { isPage }))}</p>;
}

function TileAndPage() {
  const [opened, open] = useState(0);
  return (
    <>
      <Shown key={opened < 2 ? 'tile' : 'drawn again'} />
      {opened > 0 && <Shown isPage />}
      <button type="button" onClick={() => open(opened + 1)} />
    </>
  );
}

it('opens a page with the name that its tile shows, and a better one when the tile is drawn again', async () => {
  const { services } = await renderSignedIn(<TileAndPage />, {
    prepare: async ({ shownTitles }) => {
      vi.spyOn(shownTitles, 'load').mockReturnValue(new Promise(() => {}));
    },
  });
  const shown = (where: string) => JSON.parse(screen.getByTestId(where).textContent);
  // A screen reader cannot wait.
  expect(shown('tile')).toMatchObject({ name: null, label: 'Own' });
  await vi.waitFor(() => expect(shown('tile').name).toBe('Own'), 5000);
  act(() => services.shownTitles.learnDetails(LATE, { title: 'Late' }));
  fireEvent.click(screen.getByRole('button'));
  expect(shown('page').name).toBe('Own');
  expect(services.shownTitles.asSeen(LATE).name).toBe('Own');
  fireEvent.click(screen.getByRole('button'));
  expect([shown('tile').name, shown('page').name]).toEqual(['Late', 'Own']);
});
