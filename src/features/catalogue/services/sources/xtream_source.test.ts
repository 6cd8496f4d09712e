/*
 * Runs the Xtream source, the film store and the disk cache together against a faked provider, to
 * show when a refresh reads the film list again. Each case fills one device and stops it, then
 * opens a second one on the same data with one thing changed. Whether the list was read shows in
 * the identity of `films.items`, so the stored array has to be on show before the refresh starts.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { CacheManager } from '#core/storage/cache_manager.ts';
import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { storedForms } from '#provider/catalogue/stored_forms.ts';
import { createProviderWork } from '#provider/provider_work.ts';
import { XtreamClient } from '#provider/xtream/xtream_client.ts';
import { FilmStore } from '../../stores/film_store.ts';
import { createParts } from '../../testing/title_stores.ts';
import { CatalogueSources } from '../catalogue_source.ts';
import { XtreamSource } from './xtream_source.ts';

/**
 * Has to match the key under which the store keeps the films of playlist 'home', because the
 * stored file is found by it.
 */
const KEY = 'cache_player_vod_movies_home';
const names = { 1: 'Arena', 2: 'Bridge' };

interface Sent {
  films: Record<number, string>;
  category: string;
}
interface Device {
  data: string;
  build: string;
  hasLost: boolean;
}

/** A device whose provider sends what stands in `sent`. */
async function openDevice({ data, build = 'one', hasLost = false }: Partial<Device> = {}) {
  // Without `data` the device begins empty. With the `data` of an earlier device it finds what
  // that one has stored.
  const platform = await createTestPlatform(data === undefined ? {} : { data });
  onTestFinished(() => platform.dispose());
  const sent: Sent = { films: names, category: 'Drama' };
  // Reads `sent` at each request, so a test can change the provider's answer while the device is
  // open.
  const request = vi.fn(async ({ address }: { address: string }) => {
    const rows = address.includes('categories')
      ? [{ category_id: '1', category_name: sent.category }]
      : Object.entries(sent.films).map(([stream_id, name]) => ({ stream_id, name, category_id: '1' }));
    const body = new Response(JSON.stringify(rows)).body!;
    return { status: 200, headers: [['content-type', 'application/json']], body };
  });
  // Only the request function is replaced, so files are still written and read through the test
  // platform.
  const own = { ...platform, http: { ...platform.http, request } } as unknown as typeof platform;
  const work = createProviderWork(own);
  const client = new XtreamClient({ platform: own, work });
  client.setCredentials({ host: 'http://provider.example', username: 'a', password: 'b' } as never);
  const folder = new CatalogueFolder(platform.files);
  const cacheManager = new CacheManager({ platform, catalogueFolder: folder, backendOrigin: '' });
  await cacheManager.initialize();
  const source = new XtreamSource(client, folder, null, async () => build);
  // Removes the stored list alone and leaves the other data in place, before the store is created.
  if (hasLost) await platform.files.delete(folder.catalogueFilePath(KEY));
  const { parts } = createParts<'movie'>([], {
    activeProvider: { client },
    sources: new CatalogueSources({ client }, [source], { viewerAsks() {} }),
    playlists: Object.assign(new ChangeNotifier(), { activePlaylist: { id: 'home' }, isLoading: false }),
    disk: new CatalogueDiskCache({ ...platform, folder, cacheManager, work, forms: storedForms }),
    folder,
    cacheManager,
    work,
  } as object);
  const films = new FilmStore(parts);
  onTestFinished(() => films.dispose());
  return { films, sent, platform, folder };
}

// `isRead` tells whether the first refresh on the second device must replace the list.
it.each<[string, Partial<Sent>, Partial<Device>, isRead: boolean]>([
  ['the same list', {}, {}, false],
  ['another title', { films: { ...names, 2: 'Canal' } }, {}, true],
  ['a renamed category', { category: 'Comedy' }, {}, true],
  ['the same list, to another version', {}, { build: 'two' }, true],
  ['a list that the device has lost', {}, { hasLost: true }, true],
])('reads a list again only when it can be another one: %s', async (_, change, next, isRead) => {
  const first = await openDevice();
  await first.films.loadItems();
  // Waits until the list has reached the disk. If the device stopped earlier, the second one might
  // have nothing stored to compare with.
  await vi.waitFor(async () => expect(await first.folder.catalogueCacheFileAge(KEY)).not.toBeNull());
  first.films.dispose();
  await first.platform.stop();

  const { films, sent } = await openDevice({ data: first.platform.data, ...next });
  Object.assign(sent, change);
  await films.showStoredItems();
  // Kept to compare by identity: an unchanged list leaves this very array in place, and a list
  // that was read again brings another.
  const stored = films.items;
  await films.refreshItemsInBackground();
  expect([films.isLoaded, films.items !== stored]).toEqual([true, isRead]);
  // Whatever the first refresh did, a title that is added later must still arrive, so skipping
  // once may not block the next refresh.
  sent.films = { ...sent.films, 3: 'Delta' };
  await films.refreshItemsInBackground();
  expect(films.items.map(({ name }) => name)).toContain('Delta');
});
