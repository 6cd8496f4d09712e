import type { ReactElement } from 'react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { startSmallProvider } from '#app/testing/small_provider.ts';
import type { TitleLink } from '#features/catalogue';
import { addTestPlaylist } from '#local-services/testing.ts';
import { readItemId } from './item_id.ts';
import { chooseCandidateStream } from './playlist_copy.ts';

it('opens the playlist entry only when it is the title that the link means', {
  timeout: 60_000,
}, async () => {
  const provider = await startSmallProvider({
    films: [
      { id: 1, name: 'Arena (1998)', tmdb: 900_001 },
      { id: 2, name: 'Bridge (2004)' },
    ],
    series: [
      { id: 10, name: 'Supernatural', tmdb: 900_005, seasons: [1] },
      { id: 20, name: 'Coast', seasons: [1] },
    ],
  });
  const { services, call, playlistId: otherPlaylistId } = await renderSignedIn(<div />);
  const { films, series, navigator, titleLinks, interactions } = services;
  const playlistId = await addTestPlaylist(call, provider.playlist);
  await services.playlists.loadPlaylists({ force: true });
  await services.playlistSwitcher.switchPlaylist(playlistId, { force: true });
  await vi.waitFor(
    () => expect([films.canTrustMovieMiss, series.canTrustSeriesMiss]).toEqual([true, true]),
    20_000,
  );
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined);
  const opened = (link: Partial<TitleLink>) => {
    void titleLinks.open('title', { kind: 'movie', title: '', ...link });
    const { props } = push.mock.lastCall![0] as ReactElement<{
      movie?: { streamId: number };
      series?: { seriesId: number };
      link?: TitleLink;
    }>;
    if (props.link) return `unlisted ${props.link.playlistItemId ?? ''}`.trim();
    return props.movie ? `film ${props.movie.streamId}` : `series ${props.series?.seriesId}`;
  };

  const whenComplete: [Partial<TitleLink>, string][] = [
    [{ playlistItemId: 2 }, 'film 2'],
    [{ itemId: 'tmdb_lookup_900001' }, 'film 1'],
    [{ title: 'Bridge', year: 2004, tmdbId: 7 }, 'film 2'],
    [{ playlistItemId: 2, title: 'Arena', tmdbId: 900_001 }, 'film 1'], // the id has gone to another film
    [{ playlistItemId: 1, tmdbId: 155 }, 'unlisted'],
    [{ playlistItemId: 2, playlistId: otherPlaylistId }, 'unlisted'],
    [{ playlistItemId: 20, title: 'Coast' }, 'series 20'],
    [{ playlistItemId: 20, title: 'Coast', sameKindOnly: true }, 'unlisted'],
    [{ playlistItemId: 20 }, 'unlisted'], // without a name nothing says that this series is meant
  ];
  expect(whenComplete.map(([link]) => [link, opened(link)])).toEqual(whenComplete);

  vi.spyOn(films, 'canTrustMovieMiss', 'get').mockReturnValue(false);
  const whenIncomplete: [Partial<TitleLink>, string][] = [
    [{ title: 'Up', tmdbId: 14_160 }, 'unlisted'],
    [{ title: 'Up', tmdbId: 900_005 }, 'unlisted'], // a series has the same TMDB id
    [{ title: 'Coast' }, 'series 20'],
    [{ title: 'Up', playlistItemId: 77 }, 'unlisted 77'],
    [{ title: 'Up', playlistItemId: 2 }, 'unlisted'],
  ];
  expect(whenIncomplete.map(([link]) => [link, opened(link)])).toEqual(whenIncomplete);

  const track = vi.spyOn(interactions, 'trackInteraction');
  opened({ tmdbId: 900_001 });
  opened({ tmdbId: 900_001, rail: { name: 'for_you', position: -1 } });
  opened({ tmdbId: 155, year: 2008 });
  expect(track.mock.calls.map(([event]) => [event.interactionType, event.metadata])).toEqual([
    ['RECO_CLICK', { rail: 'for_you', position: 0 }],
    ['DETAIL_VIEW', { rail: 'for_you', position: 0 }],
    ['DETAIL_VIEW', { releaseYear: 2008 }],
  ]);
});

it.each([
  ['603', { form: 'tmdb', tmdbId: 603 }],
  ['tmdb_603', { form: 'tmdb', tmdbId: 603 }],
  ['tmdb_603_pl_17', { form: 'stream', tmdbId: 603, item: { playlistId: 'pl', id: '17' } }],
  ['tmdb_603_pl', { form: 'opaque' }],
  ['0', { form: 'opaque' }],
])('reads the item id %s', (itemId, read) => {
  expect(readItemId(itemId)).toEqual(read);
});

it.each([
  [false, 9],
  [true, 5],
])('trusts a stream without a playlist only when there is one playlist (%s)', (hasOnePlaylist, chosen) => {
  const candidates = [
    { streamId: '3', playlistId: 'other' },
    { streamId: '0', playlistId: 'active' },
    { streamId: '5', playlistId: null },
    { streamId: '9', playlistId: 'active' },
  ];
  expect(chooseCandidateStream(candidates, 'active', hasOnePlaylist)).toBe(chosen);
});
