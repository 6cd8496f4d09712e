import { act, render, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { ServicesProvider } from '#kit/services_context.ts';
import { Failure } from '#platform/contract.ts';
import { testContext } from '../testing.ts';
import { ShownTitles } from './shown_titles.ts';
import { useShownTitle } from './use_shown_title.ts';

function Tile() {
  const { name } = useShownTitle({ kind: 'movie', tmdbId: 1, title: 'Le Pont', listedName: 'Le Pont' });
  return <p>{name}</p>;
}

it('asks TMDB again for a tile that stays on the screen', async () => {
  const get = vi
    .fn()
    .mockRejectedValueOnce(new Failure('timeout'))
    .mockResolvedValue({ title: 'The Bridge' });
  const shownTitles = new ShownTitles({
    api: { get, hasFilmData: true },
    artworkUrls: testContext.artworkUrls,
    files: { read: async () => new Uint8Array(), write: async () => {} },
    language: () => 'en-US',
    activePlaylistId: () => 'home',
    listedNameOf: () => null,
    isDescribed: () => true,
    translationOf: () => null,
    readName: () => null,
    posterOf: () => null,
  });
  vi.useFakeTimers();
  onTestFinished(() => {
    shownTitles.dispose();
  });
  render(<Tile />, {
    wrapper: ({ children }) => <ServicesProvider value={{ shownTitles }}>{children}</ServicesProvider>,
  });
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(screen.queryByText('Le Pont')).not.toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(3000));
  expect(screen.queryByText('The Bridge')).not.toBeNull();
});
