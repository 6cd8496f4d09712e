import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { PortalHighlights, type PortalHighlightsOptions } from './portal_highlights.ts';

const TITLE = { type: 'movie', streamId: '5', name: 'Anora (2024)' };

it('tells the backend once which titles of a portal are new, and again when that has failed', async () => {
  const post = vi.fn(async () => ({ status: 200 }));
  const newestTitles = vi.fn(async () => [TITLE]);
  const playlists = { activePlaylist: { id: 'a/b', type: 'macPortal', hasFilmData: true } };
  const highlights = new PortalHighlights({
    http: { post },
    portal: { newestTitles },
    playlists,
  } as unknown as PortalHighlightsOptions);
  // The home of the demo comes from film data.
  await highlights.send();
  expect(newestTitles).not.toHaveBeenCalled();

  playlists.activePlaylist.hasFilmData = false;
  newestTitles.mockResolvedValueOnce([]);
  post.mockRejectedValueOnce(new Failure('reset'));
  for (let time = 0; time < 4; time++) await highlights.send();
  expect(newestTitles).toHaveBeenCalledTimes(3);
  expect(post).toHaveBeenCalledTimes(2);
  expect(post).toHaveBeenLastCalledWith('/playlists/a%2Fb/newest-titles', { items: [TITLE] });
});
