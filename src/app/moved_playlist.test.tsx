/*
 * Checks that channels and viewing progress stay right when playlists are changed elsewhere or
 * added anew. Each test covers an application that goes on running and one that is stopped before
 * the change and restarted after it. The running one learns of the change through a forced
 * `loadPlaylists`, the other while it starts.
 */
import { expect, it, vi } from 'vitest';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { openDemoAccount, renderSignedIn, restartApp } from './testing/render_signed_in.tsx';

const listOf = (...channels: string[]) =>
  `#EXTM3U\n${channels.map((name) => `#EXTINF:-1,${name}\nhttp://127.0.0.1:1/live/${name}.ts\n`).join('')}`;

const edits = 'gives the playlist another address';
const deletes = 'deletes the playlist';
it.each([
  [edits, 'is open', 'New'],
  [edits, 'is closed', 'New'],
  [deletes, 'is open', 'Other'],
  [deletes, 'is closed', 'Other'],
])('shows the right channels after another device %s while this one %s', async (change, state, channel) => {
  const account = await openDemoAccount();
  const { call, weather, playlistId } = account;
  const provider = account.embedded.settings.KORVELLO_DEMO_ADDRESS;
  const m3uList = (name: string) => ({ name, type: 'M3U', url: `${provider}/${name}.m3u` });
  // Only the first channel differs between the lists, as `News` is in all three, so `channels[0]`
  // tells which list is shown.
  for (const name of ['Old', 'New', 'Other']) weather.on(`/${name}.m3u`, { body: listOf(name, 'News') });
  await call(`DELETE /playlists/${playlistId}`);
  await addTestPlaylist(call, m3uList('Other'));
  // Added last, this list is the one that opens, as the wait below shows. `Other` is what remains
  // once it is deleted.
  const id = await addTestPlaylist(call, m3uList('Old'));
  const app = await renderSignedIn(null, { account });
  const { liveTv, playlists } = app.services;
  await vi.waitFor(() => expect(liveTv.channels[0]).toMatchObject({ name: 'Old' }));

  const changeElsewhere = () =>
    change === edits ? call(`PUT /playlists/${id}`, m3uList('New')) : call(`DELETE /playlists/${id}`);
  // Holds the services of whichever application runs after the change; those of a stopped one must
  // not be asked.
  let now = app.services;
  if (state === 'is closed') {
    await app.platform.stop();
    await changeElsewhere();
    now = (await restartApp({ ...app, ...account })).services;
  } else {
    await changeElsewhere();
    await playlists.loadPlaylists({ force: true });
  }
  await vi.waitFor(() => expect(now.liveTv.channels[0]).toMatchObject({ name: channel }));
  // The channels can be there before the switch is over. A reset that still belongs to it would be
  // counted below.
  await vi.waitFor(() => expect(now.playlistSwitcher.isSwitching).toBe(false));

  // From then on nothing has changed, and nothing is loaded again.
  const reset = vi.fn();
  now.lifeCycles.add({ resetForPlaylist: reset });
  await now.playlists.loadPlaylists({ force: true });
  expect(reset).not.toHaveBeenCalled();
});

it('shows the same cards after the playlist was deleted and added again, also on a device that was off', async () => {
  const account = await openDemoAccount();
  const { call, embedded, playlistId } = account;
  const first = await renderSignedIn(null, { account });
  const { films, playlistSwitcher, playlists } = first.services;
  await films.loadItems();
  const { id: streamId, name: title } = films.items[0]!;
  // Ten minutes of a hundred: begun but not finished, so the film belongs among those to continue.
  await call('PUT /watch-progress', {
    ...{ streamId, title, mediaType: 'movie', positionMs: 600_000, durationMs: 6_000_000 },
  });
  const cards = async ({ watchProgress: progress }: typeof first.services) => {
    await progress.loadContinueWatching({ force: true });
    return progress.continueWatchingItems.map((item) => [item.title, item.positionMs]);
  };
  const second = await renderSignedIn(null, { account });
  expect(await cards(second.services)).toEqual([[title, 600_000]]);
  // Stopped before the deletion, this device still knows the former playlist when it restarts.
  await second.platform.stop();

  expect(await playlistSwitcher.deletePlaylist(playlistId)).toMatchObject({ success: true });
  await addTestPlaylist(call, demoPlaylist(embedded.settings.KORVELLO_DEMO_ADDRESS));
  await playlists.loadPlaylists({ force: true });
  // The playlist was added anew, so its progress has to be found again for the new entry. Each
  // attempt loads the cards afresh.
  await vi.waitFor(async () => expect(await cards(first.services)).toEqual([[title, 600_000]]));
  expect(await cards((await restartApp({ ...second, ...account })).services)).toEqual([[title, 600_000]]);
});
