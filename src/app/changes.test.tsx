/*
 * Checks that a change makes the app load again the lists that depend on it, whether this device
 * or another one made it. `CHANGES` pairs a write for each subject with the paths that must then
 * be requested, and the test runs them in turn while it spies on the platform's HTTP requests. The
 * subjects share one signed-in app and build on each other: the team added in the loop is expected
 * later, and the language changes last.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { pathTo } from '#core/net/path_to.ts';
import type { Services } from './services.ts';
import type { Subject } from './subjects.ts';
import { renderSignedIn } from './testing/render_signed_in.tsx';

const FILM = { tmdbId: 7, title: 'The Ferry', posterPath: undefined };
const TEAM = { teamName: 'Harbour FC', sport: 'soccer', externalId: 'h1', externalApi: 'demo' };
const SAVED = { streamId: 7, mediaType: 'movie', title: 'The Ferry' } as const;

/** One write of each subject, and the lists that it makes out of date. */
const CHANGES: Record<
  Exclude<Subject, 'progress'>,
  [change: (services: Services) => Promise<unknown>, lists: string[]]
> = {
  favourites: [
    ({ http }) => http.post('/favorites/movies', FILM),
    ['/favorites/vod', '/calendar', '/explorer/all'],
  ],
  teams: [
    ({ http }) => http.post('/favorites/teams', TEAM),
    ['/favorites/teams', '/follows', '/agenda', '/calendar', '/explorer/all'],
  ],
  favouriteChannels: [
    ({ http }) => http.post('/player/live/favorites', { channelName: 'Arena One' }),
    ['/player/live/favorites'],
  ],
  hiddenCategories: [
    ({ http, profiles, playlists }) =>
      http.put(pathTo('/profiles/:id/hidden-categories', { id: profiles.active!.id }), {
        playlistId: playlists.activePlaylist!.id,
        kind: 'movies',
        categoryIds: ['1'],
      }),
    ['/explorer/all'],
  ],
  bookmarks: [({ http }) => http.post('/bookmarks', SAVED), ['/bookmarks']],
  history: [({ http }) => http.delete('/watch-progress'), ['/watch-progress', '/explorer/all']],
  reminders: [
    ({ http }) => http.post('/calendar/reminders', { tmdbId: 7, mediaType: 'movie', title: 'The Ferry' }),
    ['/calendar'],
  ],
  country: [({ http }) => http.put('/preferences/tv-country', { countryCode: 'PT' }), ['/agenda']],
  language: [
    ({ appLanguage }) => appLanguage.change('pt-PT'),
    ['/favorites/vod', '/agenda', '/calendar', '/explorer/all', '/profiles'],
  ],
};

it('loads again what depends on a change, whoever made it', async () => {
  const { services, platform, call } = await renderSignedIn();
  const { agendaStore, homeFeed, watchProgress, changes } = services;
  // As their screens do while they are visible.
  for (const hide of [agendaStore.show(), homeFeed.start()]) onTestFinished(hide);
  await Promise.all([agendaStore.ensureAgenda(), homeFeed.loadFeed()]);
  const named = () => homeFeed.communityTrending?.items[0];
  await vi.waitFor(() => expect(named()).toBeDefined());
  const { title: englishName } = named()!;
  const names = new Set<string>();
  services.shownTitles.subscribe(() => {
    // The title is blanked so that the name has to come from `shownTitles` and not from the feed.
    // Names are gathered on every notice, which also catches an English one that shows briefly
    // after the language has changed.
    if (services.appLanguage.code !== 'en')
      names.add(services.shownTitles.of({ ...named()!, title: '' }).name);
  });
  const request = vi.spyOn(platform.http, 'request');
  // Reduces the requests to the paths of reads, without "/api" and the query:
  // "/api/favorites/vod?page=1" becomes "/favorites/vod". The writes of the changes themselves do
  // not count.
  const asked = () =>
    request.mock.calls.flatMap(([{ method, address }]) =>
      method === 'GET' ? new URL(address).pathname.replace('/api', '') : [],
    );

  for (const [subject, [change, lists]] of Object.entries(CHANGES)) {
    // What the change before has caused must not count for this one.
    await new Promise((resolve) => setTimeout(resolve, 700));
    await vi.waitFor(() => expect(homeFeed.isLoading).toBe(false));
    // Cleared after the pause and right before the change, so that a match below can only come
    // from requests made from here on. Further requests are allowed, missing ones are not.
    request.mockClear();
    await change(services);
    await vi.waitFor(() => expect(asked(), subject).toEqual(expect.arrayContaining(lists)));
  }
  // A tile keeps the first name that it has drawn.
  await vi.waitFor(() => expect(named()!.title).not.toBe(englishName));
  expect([...names]).not.toContain(englishName);
  expect(agendaStore.follows).toMatchObject([{ name: 'Harbour FC' }]);

  // Nothing tells of teams and profiles that another device has changed, so they are asked for on a return.
  await call('POST /favorites/teams', { ...TEAM, teamName: 'Canal FC', externalId: 'c1' });
  await call('POST /profiles', { name: 'Bea' });
  await services.lifeCycles.refreshOnReturn();
  expect(services.profiles.profileList.map(({ name }) => name)).toContain('Bea');
  await vi.waitFor(() => expect(agendaStore.follows).toHaveLength(2));

  // Another device says so in a message.
  await vi.waitFor(() => expect(services.realtime.isWatching('watch_progress')).toBe(true));
  await call('PUT /watch-progress', { ...SAVED, positionMs: 60_000, durationMs: 900_000 });
  changes.note('history');
  await vi.waitFor(() => expect(watchProgress.items).toHaveLength(1));
  // Nobody calls `note` after this deletion, so the list can only become empty because the app was
  // told from outside.
  await call('DELETE /watch-progress');
  await vi.waitFor(() => expect(watchProgress.items).toEqual([]));
});
