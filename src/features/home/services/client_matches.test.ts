import { expect, it, vi } from 'vitest';
import type { Playlist } from '#features/playlists';
import { ClientMatchReporter } from './client_matches.ts';

const film = { kind: 'movie', tmdbId: 5, title: 'Dune', year: 2021, isAvailableInPlaylist: false } as const;

function openReporter() {
  const list = { status: 'missing' as 'missing' | 'unsure' | number, isHidden: false };
  const post = vi.fn(async (_path: string, _body: unknown) => ({ status: 200, text: '{}' }) as never);
  const reporter = new ClientMatchReporter({
    http: { post },
    catalogueMatcher: {
      warmTitleIndex: async () => {},
      hides: () => list.isHidden,
      find: () =>
        typeof list.status === 'number'
          ? { status: 'listed', entry: { id: list.status } as never, method: 'tmdb' }
          : { status: list.status },
    },
    films: { isLoaded: true },
    series: { isLoaded: true },
    playlists: { activePlaylist: { id: 'home' } as Playlist },
    profileId: () => 'ada',
  });
  const sent = () =>
    post.mock.calls.map(([, body]) => (body as { items: [{ streamId?: string }] }).items[0].streamId);
  return { list, reporter, sent };
}

it('sends a report again when the playlist has gone back to an earlier state', async () => {
  const { list, reporter, sent } = openReporter();
  for (const status of [7, 7, 'missing', 7] as const) {
    list.status = status;
    await reporter.sendClientMatches([film]);
  }
  expect(sent()).toEqual(['7', undefined, '7']);
});

it('says of a portal what it has and what the viewer hides, but not what has not been found yet', async () => {
  const { list, reporter, sent } = openReporter();
  for (const state of [
    { status: 'unsure', isHidden: false },
    { status: 7, isHidden: false },
    { status: 'unsure', isHidden: true },
  ] as const) {
    Object.assign(list, state);
    await reporter.sendClientMatches([film]);
  }
  expect(sent()).toEqual(['7', undefined]);
});
