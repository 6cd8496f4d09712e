import { expect, it, onTestFinished, vi } from 'vitest';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '../../testing.ts';

it('finds what is on in an M3U list, unless the viewer has hidden the channel', async () => {
  const services = await startServices({ store: new MemoryStore(), accounts: { confirmsAddresses: false } });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const playlist = demoPlaylist(services.provider.address, { type: 'M3U' });
  const playlistId = await addTestPlaylist(call, playlist);
  const [, group, name, id] = /tvg-id="\w.*group-title="(.*)",(.*)\n.*\/(\d+)/.exec(
    await (await fetch(playlist.url!)).text(),
  )!;
  const streamId = Number(id);
  const [{ title }] = await vi.waitUntil(async () => {
    const { epg } = (await call('POST /player/live/epg/batch', { streamIds: [streamId] })).data;
    return epg[streamId];
  });
  const find = async () => {
    const { data } = await call(`GET /explorer/smart-search?q=${encodeURIComponent(title)}`);
    return data.liveEvents.channels;
  };
  expect(await find()).toContainEqual(expect.objectContaining({ streamId, name }));

  const profile = (await call('GET /profiles/active')).data;
  const hidden = { playlistId, kind: 'live', categoryIds: ['1'], names: [{ name: group, ids: ['1'] }] };
  await call(`PUT /profiles/${profile.id}/hidden-categories`, hidden);
  expect(await find()).not.toContainEqual(expect.objectContaining({ streamId }));
});
