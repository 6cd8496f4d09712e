import { act, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { startSmallProvider } from '#app/testing/small_provider.ts';
import type { TitleLink } from '#features/catalogue';
import { addTestPlaylist } from '#local-services/testing.ts';
import { readItemId } from './item_id.ts';

it('opens the playlist entry only when it is the title that the link means', async () => {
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
  await vi.waitFor(() => expect([films.canTellMissing, series.canTellMissing]).toEqual([true, true]));
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined);
  const opened = async (link: Partial<TitleLink>) => {
    await titleLinks.open('title', { kind: 'movie', title: '', ...link });
    const { props } = push.mock.lastCall![0] as ReactElement<{
      film?: { id: number };
      series?: { id: number };
      link?: TitleLink;
    }>;
    if (props.link) return 'unlisted';
    return props.film ? `film ${props.film.id}` : `series ${props.series?.id}`;
  };

  const cases: [Partial<TitleLink>, string][] = [
    [{ item: { playlistId, id: '2' } }, 'film 2'],
    [{ item: { playlistId: otherPlaylistId, id: '2' } }, 'unlisted'],
    [{ itemId: 'tmdb_lookup_900001' }, 'film 1'],
    [{ item: { playlistId, id: '20' }, title: 'Coast' }, 'series 20'],
    [{ title: 'Coast' }, 'unlisted'],
    // What a screen has found is not searched again, whatever the link says.
    [{ entry: series.byId(20)!, title: 'Arena', tmdbId: 900_001 }, 'series 20'],
  ];
  for (const [link, page] of cases) expect([link, await opened(link)]).toEqual([link, page]);

  const track = vi.spyOn(interactions, 'trackInteraction');
  await opened({ tmdbId: 900_001 });
  await opened({ tmdbId: 900_001, rail: { name: 'for_you', position: -1 } });
  await opened({ tmdbId: 155, year: 2008 });
  expect(track.mock.calls.map(([event]) => [event.interactionType, event.metadata])).toEqual([
    ['RECO_CLICK', { rail: 'for_you', position: 0 }],
    ['DETAIL_VIEW', { rail: 'for_you', position: 0 }],
    ['DETAIL_VIEW', { releaseYear: 2008 }],
  ]);
});

it('calls no entry of the playlist missing while the catalogue is being loaded', async () => {
  const account = await openDemoAccount();
  const list = account.weather.hold('action=get_vod_streams');
  const { services, playlistId } = await renderSignedIn(<div />, { account });
  const link = { kind: 'movie', title: 'Coast', item: { playlistId, id: '999999' } } as const;
  const note = services.texts.t('mediaDetail.notAvailableInPlaylist');
  await act(async () => void services.titleLinks.open('title', link));
  await screen.findByText('Coast');
  expect(screen.queryByText(note)).toBeNull();
  list.release();
  await screen.findByText(note);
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
