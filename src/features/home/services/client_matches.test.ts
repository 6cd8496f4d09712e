import { expect, it, vi } from 'vitest';
import { ClientMatchReporter } from './client_matches.ts';

it('sends a report again when the playlist has gone back to an earlier state', async () => {
  let match: { streamId: string; method: 'tmdb' } | null = null;
  const post = vi.fn(async (_path: string, _body: unknown) => ({ status: 200, text: '{}' }) as never);
  const reporter = new ClientMatchReporter({
    http: { post },
    catalogueMatcher: { warmTitleIndex: async () => {}, findCatalogueMatch: () => match },
    films: { isLoaded: true, canTellMissing: true },
    series: { isLoaded: true, canTellMissing: true },
    activePlaylistId: () => 'home',
  });
  const film = { kind: 'movie', tmdbId: 5, title: 'Dune', year: 2021, isAvailableInPlaylist: false } as const;
  for (const streamId of ['7', '7', null, '7']) {
    match = streamId === null ? null : { streamId, method: 'tmdb' };
    await reporter.sendClientMatches([film]);
  }
  const sent = post.mock.calls.map(([, body]) => (body as { items: [{ streamId?: string }] }).items);
  expect(sent.map(([item]) => item.streamId)).toEqual(['7', undefined, '7']);
});
