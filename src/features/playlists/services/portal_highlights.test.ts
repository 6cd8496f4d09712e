import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { HiddenCategory } from '#text/hidden_ids.ts';
import type { ListedTitles } from './listed_highlights.ts';
import { PortalHighlights, type PortalHighlightsOptions } from './portal_highlights.ts';

const TITLE = { type: 'movie', streamId: '5', name: 'Anora (2024)' };

it('tells the backend once which titles of a portal are new, and again when that has failed', async () => {
  const post = vi.fn(async () => ({ status: 200 }));
  const newestTitles = vi.fn(async (kind: string) => ({
    described: kind === 'movie' ? [TITLE] : [],
    adultIds: ['9'],
  }));
  const hidden: HiddenCategory[] = [];
  const viewer = { profileId: 'ada' };
  const playlists = { activePlaylist: { id: 'a/b', type: 'macPortal', createdAt: '2026-05-01' } };
  const lists: { shown: ListedTitles[] | null } = { shown: null };
  const highlights = new PortalHighlights({
    http: { post },
    portal: { newestTitles },
    playlists,
    hidden: () => hidden,
    profileId: () => viewer.profileId,
    lists: () => lists.shown,
  } as unknown as PortalHighlightsOptions);
  newestTitles.mockRejectedValueOnce(new Failure('unreachable'));
  post.mockRejectedValueOnce(new Failure('reset'));
  const send = () => highlights.send();
  expect([await send(), await send(), await send(), await send()]).toEqual([false, false, true, false]);
  expect(post).toHaveBeenCalledTimes(2);
  // Others count once the viewer has hidden some of them.
  hidden.push({ name: 'Horror', ids: ['7'] });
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

  // What the lists hold follows when they are there, without another question to the portal.
  newestTitles.mockClear();
  viewer.profileId = 'kim';
  lists.shown = [
    {
      categories: [
        { id: '1,2', name: 'Animation' },
        { id: '3', name: 'XXX' },
        { id: '9', name: 'Late' },
      ],
      titles: groupRows('movie', [
        { stream_id: 5, name: 'Anora (2024)', category_id: '1' },
        { stream_id: 6, name: 'Up (2009)', category_id: '2', rating: 8.3, added: '1700000000' },
        { stream_id: 7, name: 'Late One', category_id: '3' },
        { stream_id: 8, name: 'Late Two', category_id: '9' },
      ]),
    },
  ];
  expect([await send(), await send()]).toEqual([true, false]);
  const up = { type: 'movie', streamId: '6', name: 'Up (2009)', category: 'Animation', categoryId: '2' };
  const listed = expect.objectContaining({ ...up, rating: 8.3, added: 1_700_000_000 });
  expect(post).toHaveBeenLastCalledWith('/playlists/a%2Fb/newest-titles', { items: [TITLE, listed] });
  expect(newestTitles).not.toHaveBeenCalled();

  // The same id is another playlist once it was deleted and added again. A backend that refuses so many gets the newest.
  playlists.activePlaylist.createdAt = '2026-05-02';
  post.mockResolvedValueOnce({ status: 400 });
  expect([await send(), await send()]).toEqual([true, false]);
  expect(post).toHaveBeenLastCalledWith('/playlists/a%2Fb/newest-titles', { items: [TITLE] });

  // A backend that lacks the call is asked for this playlist and profile once in six hours, like any other.
  vi.useFakeTimers({ toFake: ['Date'] });
  viewer.profileId = 'eve';
  post.mockResolvedValue({ status: 404 }).mockClear();
  expect([await send(), await send()]).toEqual([false, false]);
  expect(post).toHaveBeenCalledOnce();
  playlists.activePlaylist.id = 'b';
  await send();
  vi.setSystemTime(Date.now() + 6 * 3_600_000);
  await send();
  expect(post).toHaveBeenCalledTimes(3);
});
