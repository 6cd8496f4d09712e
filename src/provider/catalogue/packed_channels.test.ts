/*
 * Checks that live channels come back from the packed copy as they were stored, and that the list
 * itself takes over when the copy can't be used. Each test starts with the same five channels,
 * written through the disk cache on a fresh test platform. The tests then damage, swap or delete
 * files beneath the cache and read again through it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { packedPathOf } from '#core/storage/packed_list.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { createProviderWork } from '../provider_work.ts';
import type { CatalogueItems } from './records.ts';
import { liveChannelFromJson, storedForms } from './stored_forms.ts';

const KEY = 'cache_player_live_channels_a';
const hd = (streamId: number) => ({ streamId, quality: 'HD' });
/**
 * Between them the rows hold a stream id above 32 bits, text with an emoji, a line break and
 * quotes, an empty name, a name given by the user, and a channel with two streams.
 */
const channels = [
  { streamId: 1, name: 'One', logo: 'http://p/1.png', categoryId: '7', resolutions: [hd(1)] },
  { streamId: 2 ** 48, name: 'قناة 😀\n"2"', logo: '', epgChannelId: 'two.fr', categoryIds: ['7', '8'] },
  { streamId: 3, name: '', displayName: 'Mine', added: '17', isAdult: true },
  { streamId: 4, name: 'Four', categoryId: '7', resolutions: [hd(4)] },
  { streamId: 5, name: 'Five', resolutions: [hd(5), { streamId: 6, label: 'B', rank: 1.5, isBackup: true }] },
].map((row) => liveChannelFromJson(row)!);

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let folder: CatalogueFolder;
let lists: CatalogueDiskCache<CatalogueItems>;

beforeEach(async () => {
  platform = await createTestPlatform();
  folder = new CatalogueFolder(platform.files);
  lists = new CatalogueDiskCache({
    files: platform.files,
    folder,
    work: createProviderWork(platform),
    forms: storedForms,
    cacheManager: { takeLegacyCatalogueList: async () => null },
  });
  await lists.writeList(KEY, channels);
});
afterEach(() => platform.dispose());

const readAtStart = async () =>
  (await lists.readCatalogueDiskCache(KEY, 'channels', 60_000, { isUrgent: true }))?.items ?? null;

it('starts from the packed copy alone, with the channels as they were stored', async () => {
  // Spying starts after the write in beforeEach, so calls made while storing do not count.
  const open = vi.spyOn(platform.files, 'open');
  expect(await readAtStart()).toEqual(channels);
  expect(open).not.toHaveBeenCalled();
});

it.each([
  ['a mark of byte order', [`\ufeff${'One'.repeat(40)}`, 'Two']],
  ['halves of a character', [`${'One'.repeat(40)}\ud83d`, '\ude00Two', 'Three\ud83d']],
])('does not mix up names with %s', async (_, names) => {
  await lists.writeList(
    KEY,
    names.map((name, streamId) => liveChannelFromJson({ streamId, name })!),
  );
  // Half a character may come back as a replacement sign. Each code unit that is not an ASCII
  // letter, digit or underscore therefore counts as one underscore, and "Three" with a half behind
  // it is "Three_" either way. A name that took a unit from its neighbour would still differ.
  const lettersOf = (name: string) => name.replace(/\W/g, '_');
  expect((await readAtStart())?.map(({ name }) => lettersOf(name))).toEqual(names.map(lettersOf));
});

it('reads the list itself when the copy is cut off, or is that of an earlier list', async () => {
  const copy = packedPathOf(folder.catalogueFilePath(KEY));
  // Read before the cut, since the second half of the test needs it whole.
  const earlier = await platform.files.read(copy);
  await platform.files.write(copy, earlier.slice(0, -20));
  expect(await readAtStart()).toEqual(channels);

  await lists.writeList(KEY, channels.slice(1));
  // This copy is intact but holds five channels while the list now has four, so being readable is
  // not enough for it to be used.
  await platform.files.write(copy, earlier);
  expect(await readAtStart()).toEqual(channels.slice(1));
});

it.each([
  ['by its key', () => folder.deleteCatalogueFile(KEY)],
  ['with all channels', () => folder.deleteCatalogueFilesByPrefix('cache_player_live_channels_')],
])('leaves no copy of a list that is deleted %s', async (_, remove) => {
  await remove();
  // An empty folder means that the list has gone as well as its copy.
  expect(await platform.files.list('cache/catalog_cache')).toEqual([]);
});
