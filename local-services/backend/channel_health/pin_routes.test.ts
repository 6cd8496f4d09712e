/*
 * Starts the services with an in-memory store and an M3U playlist, and checks that reading pins of
 * the older form returns the surviving channel under its stream id.
 */
import { expect, it, onTestFinished } from 'vitest';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';

it('finds the pinned channels of a list by name and group where they were stored by position', async () => {
  const store = new MemoryStore();
  const services = await startServices({ store, provider: { entries: 600 } });
  onTestFinished(() => services.close());
  const { call, userId } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, demoPlaylist(services.provider.address, { type: 'M3U' }));
  const [channel] = (await call(`GET /playlists/${id}/channels/search?q=hd`)).data.results;
  const pin = { channelName: channel.name, channelGroup: channel.group, pinnedAt: new Date().toISOString() };
  // Written straight to the store, because the route for adding pins marks them with `isStreamId`.
  // The stored index 3 must give way to the channel's own, and "Gone" matches no channel, so it
  // must vanish.
  await store.put(`user/${userId}/playlist/${id}/pinned-channels`, [
    { ...pin, channelIndex: 3 },
    { ...pin, channelName: 'Gone', channelIndex: 4 },
  ]);
  const { channels } = (await call(`GET /playlists/${id}/pinned-channels`)).data;
  expect(channels).toEqual([{ ...pin, channelIndex: channel.index, position: 0 }]);
});
