import { fireEvent, screen } from '@testing-library/react';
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

function TileAndPage() {
  const [isOpen, open] = useState(false);
  return (
    <>
      <Tile key={String(isOpen)} id={tmdbId} />
      <button type="button" onClick={() => open(true)} />
    </>
  );
}

it('waits for a name only once, so that a page opens with what its tile showed', async () => {
  await renderSignedIn(<TileAndPage />, {
    prepare: async ({ shownTitles }) => {
      vi.spyOn(shownTitles, 'load').mockReturnValue(new Promise(() => {}));
    },
  });
  const shownNow = () => JSON.parse(screen.getByTestId(tmdbId).textContent);
  const name = () => shownNow().name;
  // A screen reader cannot wait. Which name it says depends on what has loaded by then.
  expect(shownNow()).toMatchObject({ name: null, label: expect.stringMatching(/\w/) });
  await vi.waitFor(() => expect(name()).not.toBeNull(), 5000);
  const shown = name();
  fireEvent.click(screen.getByRole('button'));
  expect(name()).toBe(shown);
});
