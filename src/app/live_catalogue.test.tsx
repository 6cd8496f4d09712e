/*
 * Runs the live channel list, with its categories, favourites, last channels and guide, against
 * embedded services instead of stubs. The tests that call `openDevice` share one backend, so each
 * registers an address of its own; opening the same address again acts as a second device of that
 * user. The test about clearing the history takes a demo account instead. What arrives through the
 * backend or in the background is awaited with `vi.waitFor`, while what must hold at once is
 * checked directly.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import { pathTo } from '#core/net/path_to.ts';
import { GuideService } from '#features/catalogue';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { ChannelIndex } from '../features/catalogue/live/channel_index.ts';
import { sendCategories } from '../features/catalogue/testing/title_stores.ts';
import { renderApp } from './testing/render_app.tsx';
import { openDemoAccount, renderSignedIn } from './testing/render_signed_in.tsx';

let embedded: Services;
beforeAll(async () => {
  // The sign in the `Etc` zones is reversed: `Etc/GMT+5` lies west of Greenwich, so 12:00
  // universal time is 07:00 there.
  embedded = await startServices({
    store: new MemoryStore(),
    accounts: { confirmsAddresses: false },
    // Its clock is five hours behind universal time.
    provider: { zone: 'Etc/GMT+5' },
  });
});
afterAll(() => embedded.close());

type App = Awaited<ReturnType<typeof renderApp>>;
const PASSWORD = 'correct horse';

/** Opens a device of this user, with their playlists and the channels of the first one. */
async function openDevice(email: string, isNew = false) {
  const app = await renderApp('', { launch: { settings: embedded.settings } });
  const { auth, http, playlists, playlistSwitcher, profiles, liveTv } = app.services;
  if (isNew) {
    await auth.register(email, PASSWORD);
    const { KORVELLO_DEMO_ADDRESS: address, KORVELLO_DEMO_USER: username } = embedded.settings;
    const password = embedded.settings.KORVELLO_DEMO_PASSWORD;
    const list = `${address}/get.php?username=${username}&password=${password}&type=m3u_plus`;
    // Both playlists lead to the same demo account, once by address and sign-in and once as an M3U
    // list. The tests rely on this to find the same channels in either.
    for (const source of [
      { name: 'Home', type: 'XTREAM' as const, url: address, username, password },
      { name: 'Holiday', type: 'M3U' as const, url: list },
    ])
      await http.post(pathTo('/playlists', { pre_validated: '1' }), { ...source, preValidated: true });
  } else await auth.signInWithEmail(email, PASSWORD);
  await profiles.bootstrap();
  profiles.restoreActiveProfile();
  await playlists.loadPlaylists({ force: true });
  // The name is looked up at each call, so the playlists must be loaded before. An unknown name
  // throws here.
  const idOf = (name: string) => playlists.playlists.find((playlist) => playlist.name === name)!.id;
  const open = async (name: string) => {
    await playlistSwitcher.switchPlaylist(idOf(name), { force: true });
    // The tests pick channels and categories right after opening, so opening ends only when more
    // than 50 channels are there.
    await vi.waitFor(() => expect(liveTv.channels.length).toBeGreaterThan(50));
  };
  await open('Home');
  return { services: app.services, open };
}
/**
 * Device and playlist stay as they are; only the viewer changes, so any difference afterwards
 * comes from the profile.
 */
async function watchAs(profiles: App['services']['profiles'], name: string) {
  const profile = await profiles.createProfile(name);
  await profiles.commitActiveProfile(profile!.id);
}
const idsOf = (channels: readonly { streamId: number }[]) => channels.map(({ streamId }) => streamId);

it('hides a category on all devices of a profile, and for no other profile', async () => {
  const { services: first } = await openDevice('hide@example.org', true);
  const [category] = first.liveTv.visibleLiveCategories();
  const inside = first.liveTv.channels.find(({ categoryIds }) => categoryIds.includes(category!.id))!;
  expect(first.liveTv.visibleChannels()).toContain(inside);
  await first.hiddenCategories.toggleHiddenCategories('live', category!.id);
  expect(first.liveTv.visibleChannels()).not.toContain(inside);

  const second = await openDevice('hide@example.org');
  const { liveTv, profiles } = second.services;
  // The second device has channel objects of its own, so they are compared by `streamId`. On the
  // first device the object itself can be looked for.
  const isShown = () => [
    liveTv.visibleLiveCategories().some(({ id }) => id === category!.id),
    idsOf(liveTv.visibleChannels()).includes(inside.streamId),
  ];
  await vi.waitFor(() => expect(isShown()).toEqual([false, false]));
  await second.open('Holiday');
  // With nothing hidden in this playlist the full list itself is returned, not a filtered copy.
  // The identity shows that the hidden category stays with its own playlist.
  expect(liveTv.visibleChannels()).toBe(liveTv.channels);
  await second.open('Home');
  await vi.waitFor(() => expect(isShown()).toEqual([false, false]));

  await watchAs(profiles, 'Kid');
  // Checked without waiting: once the new profile is committed, nothing hidden by the former one
  // may linger.
  expect(isShown()).toEqual([true, true]);
});

it('shows the chosen category, and remembers it for its playlist', async () => {
  const { services, open } = await openDevice('choice@example.org', true);
  const { liveTv, hiddenCategories } = services;
  const [one, two] = liveTv.categories.map(({ id }) => id);
  const channelsOf = (...ids: (string | undefined)[]) =>
    liveTv.channels.filter(({ categoryIds }) => categoryIds.some((id) => ids.includes(id)));
  // Several categories are chosen as ids joined by commas. They are given in reverse here, yet the
  // channels come out in the order of the whole list, as `channelsOf` filters it.
  await liveTv.selectLiveCategory(`${two},${one}`);
  const shown = liveTv.channelsForSelectedCategory();
  expect(shown).toEqual(channelsOf(one, two));
  // A notice of change alone must not build a new array: the same one is returned while the choice
  // and the channels are the same.
  liveTv.markChanged();
  expect(liveTv.channelsForSelectedCategory()).toBe(shown);
  expect(liveTv.channelsInCategories(shown[0]!)).toContain(shown[0]);
  const filled = liveTv.visibleLiveCategories();
  // No channel belongs to the added category, so the visible ones stay equal to those before.
  await sendCategories(services.catalogueParts, liveTv, [...liveTv.categories, { id: '0', name: 'Empty' }]);
  expect(liveTv.visibleLiveCategories()).toEqual(filled);

  await hiddenCategories.toggleHiddenCategories('live', one!);
  // One hidden category is enough to hide a channel: a channel in both `one` and `two` is dropped
  // as well.
  const hidden = new Set(channelsOf(one));
  expect(liveTv.channelsForSelectedCategory()).toEqual(shown.filter((channel) => !hidden.has(channel)));
  // A star is a choice, too.
  await liveTv.toggleLiveFavourite(shown[0]!);
  expect(liveTv.favouriteChannels()).toContain(shown[0]);

  await open('Holiday');
  expect(liveTv.selectedCategoryId).toBeNull();
  await open('Home');
  // The choice returns whole, with the hidden `one` still in it, because `two` can still be shown.
  expect(liveTv.selectedCategoryId).toBe(`${two},${one}`);

  // What is remembered but hidden by now must not leave the screen empty.
  await hiddenCategories.toggleHiddenCategories('live', two!);
  expect(liveTv.selectedCategoryId).toBeNull();
  await open('Holiday');
  await open('Home');
  expect(liveTv.selectedCategoryId).toBeNull();
  expect(liveTv.channelsForSelectedCategory().length).toBeGreaterThan(0);

  // Categories that differ only in quality are merged.
  const [channel] = liveTv.channels;
  // A merged category has the ids of its parts joined by commas, while a channel keeps its single
  // `categoryId`. The name must therefore be found through one part of `0,<id>`.
  const merged = { id: `0,${channel!.categoryId}`, name: 'Merged' };
  await sendCategories(services.catalogueParts, liveTv, [merged]);
  expect(liveTv.categoryNameOf(channel!)).toBe('Merged');
});

it('keeps favourites and last channels through a switch, and for their profile', async () => {
  const { services, open } = await openDevice('star@example.org', true);
  const { liveTv, profiles } = services;
  const [one, two] = liveTv.channels;
  await liveTv.toggleLiveFavourite(two!);
  // Playing one, two and one again gives [one, two]: the latest comes first, and a repeated
  // channel moves up instead of being listed twice.
  liveTv.recordRecentChannel(one!);
  liveTv.recordRecentChannel(two!);
  liveTv.recordRecentChannel(one!);
  expect(idsOf(liveTv.recentChannels())).toEqual(idsOf([one!, two!]));
  const saidNone = vi.fn();
  // Looks at each change during the switch. An empty list is acceptable only while
  // `isAwaitingItems` holds; otherwise the viewer would be told that there are no channels.
  liveTv.subscribe(() => {
    if (liveTv.channels.length === 0 && !liveTv.isAwaitingItems) saidNone();
  });
  await open('Holiday');
  expect(saidNone).not.toHaveBeenCalled();
  // The favourite is found again in the other playlist, and compared by name because its id may
  // differ there. The last channels belong to the playlist in which they were watched, and return
  // with it.
  await vi.waitFor(() => expect(liveTv.favouriteChannels()).toMatchObject([{ name: two!.name }]));
  expect(liveTv.recentChannels()).toEqual([]);
  await open('Home');
  await vi.waitFor(() => expect(idsOf(liveTv.recentChannels())).toEqual(idsOf([one!, two!])));

  await watchAs(profiles, 'Kid');
  expect([liveTv.favouriteChannels(), liveTv.recentChannels()]).toEqual([[], []]);
});

it('shows the stored channels before the favourites are found in them, and new ones together with these', async () => {
  const { services } = await openDevice('index@example.org', true);
  const { liveTv } = services;
  await liveTv.toggleLiveFavourite(liveTv.channels[1]!);
  // Taken out before the spy covers it, so that the held call can still end with the real index.
  const { ofFavouriteKeys } = ChannelIndex;
  let finish = () => {};
  const isHeld = new Promise<void>((resolve) => {
    finish = resolve;
  });
  // Only the first call is held until `finish()`. The later load of new channels runs the real
  // function without delay.
  vi.spyOn(ChannelIndex, 'ofFavouriteKeys').mockImplementationOnce(async (channels) => {
    await isHeld;
    return ofFavouriteKeys(channels);
  });
  liveTv.reset();
  // The store is read until it yields channels. As the index is still held, their appearance
  // proves that they do not wait for it.
  await vi.waitFor(async () => {
    await liveTv.showStoredItems();
    expect(liveTv.channels).not.toHaveLength(0);
  });
  // Until the index is there, the favourites are unknown, which is not the same as having none.
  expect(liveTv.favouriteKnowledge).toBe('loading');
  finish();
  await vi.waitFor(() => expect(liveTv.favouriteChannels()).toHaveLength(1));

  const { channels } = liveTv;
  // Collects the number of favourites at each notice. If new channels were announced before their
  // favourites were found, the set would hold 0 as well as 1.
  const counts = new Set<number>();
  liveTv.subscribe(() => counts.add(liveTv.favouriteChannels().length));
  await liveTv.loadChannels({ force: true });
  expect([liveTv.channels === channels, ...counts]).toEqual([false, 1]);
});

it('forgets the last channels when another device clears the history', async () => {
  const account = await openDemoAccount();
  const { services } = await renderSignedIn(null, { account });
  const { liveTv } = services;
  // The names must differ, because the backend is told the shown name below. With equal names the
  // test would pass even if the channel were found by its full name only.
  const channel = liveTv.channels.find((each) => channelDisplayName(each) !== each.name);
  const play = { playlistId: account.playlistId, streamType: 'live', streamId: channel!.streamId };
  // Earlier versions of the application name it so.
  await account.call('POST /player/stream-sentrel', { ...play, streamName: channelDisplayName(channel!) });
  liveTv.recordRecentChannel(channel!);
  const other = await renderSignedIn(null, { account });
  await vi.waitFor(() => expect(idsOf(other.services.liveTv.recentChannels())).toEqual(idsOf([channel!])));
  expect(await other.services.clearViewingHistory()).toBe(true);
  // Nothing is called on the first device in between, so it has to learn of the clearing by itself
  // and drop its own record, too.
  await vi.waitFor(() => expect(liveTv.recentChannels()).toEqual([]));
});

it('shows programmes at the time of the viewer, and replays them by the clock of the provider', async () => {
  const { services, open } = await openDevice('clock@example.org', true);
  const { liveTv, streamAddresses } = services;
  const ids = idsOf(liveTv.channels.filter(({ epgChannelId }) => epgChannelId).slice(0, 8));
  await liveTv.requestEpg(ids);
  const now = Date.now();
  for (const id of ids) {
    const current = liveTv.currentProgrammeFor(id)!;
    expect(current.startTime!.getTime()).toBeLessThanOrEqual(now);
    expect(current.endTime!.getTime()).toBeGreaterThan(now);
    // `start` is the provider's wall clock, read here as if it were universal time. A programme
    // that begins at 18:00 universal time is written as 13:00, five hours less than `startTime`.
    expect(Date.parse(`${current.start!.replace(' ', 'T')}Z`)).toBe(+current.startTime! - 5 * HOUR_MS);
    expect(liveTv.nextProgrammeFor(id)!.startTime).toEqual(current.endTime);
  }

  const guide = new GuideService(services);
  const lists = await Promise.all(ids.map((id) => guide.fetchCatchupProgrammes(id)));
  // Takes the first channel that has a past programme, since some lists may be empty.
  const at = lists.findIndex((list) => list!.length > 0);
  const [last] = lists[at]!;
  const [entry] = (await liveTv.buildCatchupList(ids[at]!))!;
  // The address wants the day, a colon, then hour and minute with a hyphen, by the provider's
  // clock: 18:30 universal time becomes `<day>:13-30`.
  const written = new Date(+last!.startTime! - 5 * HOUR_MS).toISOString();
  expect(entry!.start).toBe(`${written.slice(0, 10)}:${written.slice(11, 13)}-${written.slice(14, 16)}`);
  // The label follows the local time of the viewer, unlike `start`, so both are checked against
  // the same programme.
  const clock = last!.startTime!.toTimeString().slice(0, 5);
  expect(entry!.timeLabel).toContain(`${clock} – `);
  const address = await streamAddresses.fetchTimeshiftUrl(ids[at]!, entry!.durationMin, entry!.start);
  expect(address).toContain(`/${entry!.durationMin}/${entry!.start}/${ids[at]}.ts`);

  // The addresses of an M3U list lead to no archive.
  expect(liveTv.hasReplays(ids[at]!)).toBe(true);
  await open('Holiday');
  expect(liveTv.hasReplays(ids[at]!)).toBe(false);
});

it('asks anew for lists that grew old while the viewer was away', async () => {
  // The faked clock also moves along with real time. Otherwise timeouts set while signing in and
  // loading would stand still until the test moves them.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  const { services } = await openDevice('away@example.org', true);
  const { liveTv, films, series, refreshActivity } = services;
  // The first loads must be over before the spies are set, so that only calls caused by the
  // refresh are counted.
  await vi.waitFor(() => expect([films.isLoaded, series.isLoaded]).toEqual([true, true]));
  const asked = [
    vi.spyOn(liveTv, 'revalidateChannels'),
    vi.spyOn(films, 'revalidate'),
    vi.spyOn(series, 'revalidate'),
  ];
  // This moves the date by 13 hours without running any timeout, much like a device that was
  // asleep.
  vi.setSystemTime(Date.now() + 13 * HOUR_MS);
  // Kept as a promise for now: awaiting it here would sit through its timeouts in real time, while
  // the next line runs 30 seconds of them at once.
  const refreshed = refreshActivity.refreshIfStale();
  await vi.advanceTimersByTimeAsync(30_000);
  await refreshed;
  expect(asked.map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
});
