/*
 * Lets the backend refuse changes with a 500 and checks how often the viewer is told. The first
 * test removes a title saved under two stream ids. The second takes the changes in the table one
 * by one, holds the answer back, and for every other pass changes the profile before the answer is
 * released. A refusal must give one toast for the same profile and none after a change.
 */
import { expect, it, vi } from 'vitest';
import { backendTitle } from '#features/metadata';
import type { Services } from './services.ts';
import { renderSignedIn } from './testing/render_signed_in.tsx';

const FILM = { ...backendTitle({ id: '603', title: 'The Matrix', kind: 'movie' }), tmdbId: 603 };

/** Where each change is sent, and how it begins. The screen that began it may have closed before the answer. */
const CHANGES: Record<string, [order: string, begin: (services: Services) => Promise<unknown>]> = {
  'a heart': ['POST /favorites/movies', ({ favourites }) => favourites.toggleVodFavourite(FILM)],
  'watch later': [
    'POST /bookmarks',
    ({ bookmarks }) => bookmarks.toggleBookmark({ streamId: 1, mediaType: 'movie', title: 'The Matrix' }),
  ],
  'a removal on the home': [
    'DELETE /watch-progress',
    async ({ watchProgress }) => {
      // Loaded anew in both passes. The refused deletion leaves the card on the backend, so
      // progress stored once serves twice.
      await watchProgress.loadContinueWatching({ force: true });
      return watchProgress.removeCard(watchProgress.continueWatchingItems[0]!);
    },
  ],
  'a follow': [
    'POST /follows',
    async ({ followEditor, discovery }) =>
      followEditor.follow((await discovery.searchFollows('Benfica')).value![0]!),
  ],
  'a reminder': ['POST /calendar/reminders', ({ calendar }) => calendar.reminders.set(FILM)],
};

it('tells once that a title stays saved which is saved under two versions', async () => {
  const { services, call, weather } = await renderSignedIn();
  const { bookmarks, toasts } = services;
  const film = { mediaType: 'movie', title: 'The Matrix', tmdbId: 603 } as const;
  // One film under two stream ids gives two bookmarks, which a single toggle must remove together.
  for (const streamId of [1, 2]) await call('POST /bookmarks', { ...film, streamId });
  await bookmarks.loadBookmarks();
  weather.on('/bookmarks', { method: 'DELETE', status: 500 });
  const show = vi.spyOn(toasts, 'show');
  expect(await bookmarks.toggleBookmark({ ...film, streamId: 1 })).toBe(false);
  // Both bookmarks are still there, and two failed versions gave one message.
  expect([bookmarks.bookmarks.length, show.mock.calls.length]).toEqual([2, 1]);
});

it('tells of each refused change once, but not after a change of profile', async () => {
  const { services, weather, playlistId } = await renderSignedIn();
  const { toasts, profiles, profileSwitcher, lifeCycles, http } = services;
  const begun = {
    streamId: 1,
    mediaType: 'movie' as const,
    title: 'The Matrix',
    positionMs: 40_000,
    durationMs: 100_000,
  };
  await http.put('/watch-progress', { ...begun, playlistId });
  const told: (string | null)[] = [];
  toasts.subscribe(() => toasts.shown && told.push(toasts.shown.text));
  const kid = (await profiles.createProfile('Kid'))!;
  const owner = profiles.active!;
  // The features forget the former profile one after the other, which may take longer than an answer.
  let resets = Promise.resolve();
  // The function reads `resets` when it is called, so a pass can put in a promise that is still
  // open.
  lifeCycles.add({ turn: 'first', resetForProfile: () => resets });

  for (const [name, [order, begin]] of Object.entries(CHANGES))
    for (const isOther of [false, true]) {
      const [method, place] = order.split(' ') as [string, string];
      const answer = weather.hold(place, { method, status: 500 });
      // Emptied in place, because the subscriber above pushes to this same array.
      told.length = 0;
      const change = begin(services);
      // The request must have reached the backend before the profile changes, or it would not
      // belong to the former one.
      await answer.arrived;
      let endResets = () => {};
      if (isOther) {
        // Stays open until the change has ended, so the refusal arrives while the features are
        // still being reset.
        resets = new Promise((resolve) => {
          endResets = resolve;
        });
        await profiles.commitActiveProfile(kid.id);
      }
      answer.release();
      await change;
      endResets();
      expect(told, `${name}, ${isOther ? 'another' : 'the same'} profile`).toHaveLength(isOther ? 0 : 1);
      // Back to the owner, so that the next change begins under the same profile as the first.
      if (isOther) await profileSwitcher.switchProfile(owner.id);
      weather.clear(place);
    }
});
