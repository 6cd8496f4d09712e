import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { PortalHighlights, type PortalHighlightsOptions } from './portal_highlights.ts';

const TITLE = { type: 'movie', streamId: '5', name: 'Anora (2024)' };

it('tells the backend once which titles of a portal are new, and again when that has failed', async () => {
  const post = vi.fn(async () => ({ status: 200 }));
  const newestTitles = vi.fn(async (kind: string) => ({ described: kind === 'movie' ? [TITLE] : [] }));
  const hidden = new Set<string>();
  const viewer = { profileId: 'ada' };
  const playlists = { activePlaylist: { id: 'a/b', type: 'macPortal' } };
  const highlights = new PortalHighlights({
    http: { post },
    portal: { newestTitles },
    playlists,
    hiddenIds: () => hidden,
    profileId: () => viewer.profileId,
  } as unknown as PortalHighlightsOptions);
  newestTitles.mockRejectedValueOnce(new Failure('unreachable'));
  post.mockRejectedValueOnce(new Failure('reset'));
  const send = () => highlights.send();
  expect([await send(), await send(), await send(), await send()]).toEqual([false, false, true, false]);
  expect(post).toHaveBeenCalledTimes(2);
  // Others count once the viewer has hidden some of them.
  hidden.add('7');
  expect([await send(), await send()]).toEqual([true, false]);
  // Each profile has a home of its own.
  viewer.profileId = 'kim';
  expect([await send(), await send()]).toEqual([true, false]);
  expect(post).toHaveBeenLastCalledWith('/playlists/a%2Fb/newest-titles', { items: [TITLE] });

  // What one profile sees is not sent for the next.
  const { length } = post.mock.calls;
  viewer.profileId = 'lou';
  const late = send();
  viewer.profileId = 'max';
  expect(await late).toBe(false);
  expect(post).toHaveBeenCalledTimes(length);

  // A hosted backend that lacks the call is left alone until the next start, and so is the portal.
  post.mockResolvedValue({ status: 404 });
  expect(await send()).toBe(false);
  newestTitles.mockClear();
  expect(await send()).toBe(false);
  expect(newestTitles).not.toHaveBeenCalled();
});
