import { expect, it, onTestFinished } from 'vitest';
import { startServices } from '../../index.ts';
import { MemoryStore } from '../../store.ts';
import { addTestPlaylist, openTestAccount } from '../../testing.ts';

it('announces the new episodes of every series once', async () => {
  const services = await startServices({ store: new MemoryStore() });
  onTestFinished(() => services.close());
  const { call } = await openTestAccount(services, 'ada@example.org');
  const id = await addTestPlaylist(call, { name: 'Home', type: 'M3U', url: 'http://tv.example/list.m3u' });
  const items = Array.from({ length: 15 }, (_, at) => ({
    seriesId: at + 1,
    title: `Series ${at + 1}`,
    season: 2,
    episode: 8,
  }));
  for (const _ of [1, 2]) await call(`POST /playlists/${id}/new-episodes`, { items });
  const { notifications } = (await call('GET /system/notifications')).data;
  const titles = notifications.map(({ title }: { title: string }) => title);
  expect(titles.sort()).toEqual(items.map(({ title }) => title).sort());
});
