/*
 * Runs the disk cache of catalogue lists and its folder against a test platform's files, with a
 * small item form of its own. Each test gets a new platform, folder, cache manager and list cache,
 * all on one clock. A test stores lists through the cache or lays raw files in the folder, ages
 * them by touching the file or moving `now`, and then checks both what is read back and which
 * files remain. The second check matters because a failed or outdated write must leave no staged
 * file behind.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { DAY_MS, HOUR_MS } from '#core/days.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { createWork } from '../workers/work.ts';
import { CacheManager } from './cache_manager.ts';
import { catalogueCacheAge } from './catalogue_cache_age.ts';
import { CatalogueDiskCache, type CatalogueDiskCacheOptions } from './catalogue_disk_cache.ts';
import { CatalogueFolder } from './catalogue_folder.ts';
import type { CatalogueKind } from './catalogue_keys.ts';
import type { ItemForm } from './packed_items.ts';

const FILMS = 'cache_player_vod_movies_a';
const CHANNELS = 'cache_player_live_channels_a';

interface Item {
  id: number;
  isOld: boolean;
  versions: readonly object[];
}
type Items = Record<CatalogueKind, Item>;
/** Stored as `{ number }`, so that a form that was left out shows. */
const form: ItemForm<Item> = {
  toJson: ({ id, isOld }) => ({ number: id, isOld }),
  fromJson({ number, isOld }) {
    // A form may refuse an object in two ways, and both are covered: this one throws, while a
    // missing or non-numeric `number` returns null below.
    if (number === 'bad') throw new TypeError('no number');
    return typeof number === 'number' ? { id: number, isOld: isOld === true, versions: [] } : null;
  },
  own: { numbers: ['id'], texts: [], versionId: 'id' },
};
const forms = { movie: form, series: form, channel: form };
/**
 * `isOld` follows the position, not the id: `items(2, 100)` gives ids 100 and 101, of which only
 * 100 is old.
 */
const items = (count: number, first = 0) =>
  Array.from({ length: count }, (_, i): Item => ({ id: first + i, isOld: i % 3 === 0, versions: [] }));

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let folder: CatalogueFolder;
let cacheManager: CacheManager;
let lists: CatalogueDiskCache<Items>;
/**
 * Stands still unless a test moves it, so ages can be compared to the exact millisecond.
 */
let now: number;
/** Called before each part of a file is written. */
let onWrite: () => unknown;
let cacheOptions: CatalogueDiskCacheOptions<Items>;

beforeEach(async () => {
  platform = await createTestPlatform();
  now = Date.now();
  onWrite = () => {};
  const clock = () => now;
  // The manager and the list cache have to share this folder: its write generation is what lets a
  // deletion through the one stop a write that the other has begun.
  folder = new CatalogueFolder(platform.files, clock);
  cacheManager = new CacheManager({ platform, catalogueFolder: folder, backendOrigin: '', now: clock });
  await cacheManager.initialize();
  const work = createWork(
    platform,
    () => import('./stored_list_jobs.ts'),
    () => {
      throw new Error('no workers here');
    },
  );
  // Only the list cache gets these files. The folder and the helpers below use the platform's own,
  // so `onWrite` does not run for them.
  const files: typeof platform.files = {
    ...platform.files,
    async write(...given) {
      await onWrite();
      return platform.files.write(...given);
    },
  };
  cacheOptions = { files, folder, cacheManager, work, forms, now: clock };
  lists = new CatalogueDiskCache(cacheOptions);
});
afterEach(() => platform.dispose());

/**
 * Goes around the list writer, so that a file can hold any text, damaged or not.
 */
const store = (key: string, text: string) =>
  platform.files.write(folder.catalogueFilePath(key), new TextEncoder().encode(text));
const textOf = async (path: FilePath) => new TextDecoder().decode(await platform.files.read(path));
const fileNames = async () =>
  (await platform.files.list('cache/catalog_cache')).map(({ path }) => path.split('/').at(-1));

it('gives back a list of several pieces, stored as one JSON array', async () => {
  await lists.writeList(FILMS, items(9_000));
  expect(JSON.parse(await textOf(folder.catalogueFilePath(FILMS))).length).toBeGreaterThan(1);
  expect((await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS))?.items).toEqual(items(9_000));
  // The limit is counted down over the batches as they arrive, and the batch that passes it is
  // cut.
  expect((await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS, { limit: 5_000 }))?.items).toEqual(
    items(5_000),
  );

  // An empty list returns before anything is staged, so the 9,000 items stay.
  await lists.writeList(FILMS, []);
  expect((await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS))?.items).toHaveLength(9_000);
});

// Null stands for a file that is damaged as a whole, which is deleted. A bad element costs only
// itself, and `[]` is a valid list without items, so its file stays. The third row puts brackets,
// a comma and an escaped line break inside a text, where they must not be taken for the border
// between two elements.
it.each([
  ['[{"number":1},{"number":2}]', [1, 2]],
  ['[{"number":1},7,null,[],{},{"number":"bad"},\n{"number":2}]', [1, 2]],
  ['[{"number":1,"name":"],\\n[é😀"}]', [1]],
  ['[]', []],
  ['{}', null],
  ['', null],
  ['[{"number":1},\n{"number":2}', null],
  ['[{"number":1},\n', null],
  ['[{"number":1},\n{"numb', null],
])('reads %j as %j and deletes what is damaged', async (text, ids) => {
  await store(FILMS, text);
  const answer = await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS);
  expect(answer?.items.map(({ id }) => id) ?? null).toEqual(ids);
  expect(await fileNames()).toHaveLength(ids ? 1 : 0);
});

// The reader accepts two hours: one hour is served, eight days are not. Being too old does not
// delete the file, since it can still be shown to a caller that accepts a greater age.
it.each([
  [1 * HOUR_MS, true],
  [8 * DAY_MS, false],
])('keeps channels after %d ms, and serves them to whoever wants them fresh: %s', async (age, isServed) => {
  await lists.writeList(CHANNELS, items(2));
  await platform.files.touch(folder.catalogueFilePath(CHANNELS), now - age);
  const answer = await lists.readCatalogueDiskCache(CHANNELS, 'channel', 2 * HOUR_MS);
  expect(answer).toEqual(isServed ? { ageMs: age, items: items(2), ending: {} } : null);
  expect(await fileNames()).toHaveLength(1);
});

describe('writes that overlap', () => {
  // Both writes begin under the same generation, so neither is discarded. The turns for each key
  // make the second list move into place last.
  it('end with the second of two lists', async () => {
    await Promise.all([lists.writeList(FILMS, items(9_000)), lists.writeList(FILMS, items(2, 100))]);
    expect((await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS))?.items).toEqual(items(2, 100));
    expect(await fileNames()).toHaveLength(1);
  });

  it.each([
    ['deleted', () => cacheManager.deleteCached(FILMS)],
    ['deleted by prefix', () => cacheManager.deleteCachedByPrefix('cache_player_vod_movies_')],
  ])('vanish when the list is %s meanwhile, also while it takes its place', async (_, remove) => {
    // The deletion raises the generation in the middle of the write. The writer stops at its next
    // element, and the commit discards the staged file because its generation is outdated.
    onWrite = remove;
    await lists.writeList(FILMS, items(9_000));
    expect(await fileNames()).toEqual([]);

    const stagedPath = folder.stagingPath(FILMS);
    await platform.files.write(stagedPath, new TextEncoder().encode('[]'));
    // The commit starts first, so its generation still matches and its move may be running when
    // the deletion begins. The deletion has to wait for that move, or the list would appear after
    // it.
    const commit = folder.commit(stagedPath, folder.catalogueFilePath(FILMS), folder.writeGeneration);
    await Promise.all([commit, remove()]);
    expect(await fileNames()).toEqual([]);
  });

  it('leave the old list when they fail', async () => {
    await lists.writeList(FILMS, items(2));
    // The failure hits the staged file only; the old list is not touched before a commit.
    onWrite = () => Promise.reject(new Failure('other', 'disk full'));
    await lists.writeList(FILMS, items(3));
    expect((await lists.readCatalogueDiskCache(FILMS, 'movie', HOUR_MS))?.items).toEqual(items(2));
    expect(await fileNames()).toHaveLength(1);
  });
});

it('moves a list that the box has held for days into a file of that age', async () => {
  const age = 8 * DAY_MS;
  // The clock goes back while the list is saved, which gives the entry a time eight days ago.
  now -= age;
  await cacheManager.setCached(FILMS, [{ number: 1 }, 'no object', { number: 2 }], 'playerVodMovies');
  now += age;
  const ageOfList = () => catalogueCacheAge('catalogue12h', 'a', { cacheManager, catalogueFolder: folder });
  expect(await ageOfList()).toBe(age);
  // No age is too great here, because a list beyond the limit would be moved but answered with
  // null.
  const answer = await lists.readCatalogueDiskCache(FILMS, 'movie', Number.POSITIVE_INFINITY);
  expect(answer?.items.map(({ id }) => id)).toEqual([1, 2]);
  // The new file takes over the time at which the entry was saved; without that, its age would be
  // 0. The ending is null because a list from the box is written without one.
  expect([answer?.ageMs, answer?.ending, await ageOfList()]).toEqual([age, null, age]);
  expect(await cacheManager.allCacheKeys()).not.toContain(FILMS);
});

// Lists of another playlist go once they reach the time to live of their type: 12 hours for films,
// so 11 stays and 13 goes, and 2 hours for channels. Playlist a keeps its lists at any age, but
// not a `.packed` copy, whose path does not end with `a.json`. Staged files go after one hour,
// whichever playlist they belong to. Names that belong to no kind of list are left alone.
it.each([
  ['cache_player_vod_movies_b.json', 11, true],
  ['cache_player_vod_movies_b.json', 13, false],
  ['cache_player_live_channels_b.json', 3, false],
  ['cache_player_live_channels_b.json.packed', 3, false],
  ['cache_player_live_channels_a.json.packed', 3, false],
  ['cache_player_vod_movies_a.json', 13, true],
  ['cache_player_vod_movies_a.json', 99 * 24, true],
  ['cache_player_vod_movies_a.json.17.tmp', 0.5, true],
  ['cache_player_vod_movies_a.json.17.tmp', 2, false],
  ['cache_player_series_cats_b.json', 99, true],
  ['notes.txt', 99, true],
])('a sweep for playlist a finds %s, %d hours old: stays %s', async (name, hours, stays) => {
  const path: FilePath = `cache/catalog_cache/${name}`;
  await platform.files.write(path, new Uint8Array(10));
  await platform.files.touch(path, now - hours * HOUR_MS);
  expect(await folder.sweepCatalogueFiles('a')).toBe(stays ? 0 : 1);
  expect(await folder.computeCatalogueCacheSize()).toBe(stays ? 10 : 0);
});

// The staged file is found by the start of its name, so it goes at once, without having to reach
// the age that a sweep asks for.
it('deletes a list that was still being written when the application ended, with the others', async () => {
  for (const name of ['cache_player_vod_movies_a.json', 'cache_player_vod_movies_a.json.17.tmp', 'notes.txt'])
    await platform.files.write(`cache/catalog_cache/${name}`, new Uint8Array(10));
  await folder.deleteCatalogueFilesByPrefix('cache_player_');
  expect(await fileNames()).toEqual(['notes.txt']);
});

// The slash and the space become underscores. Dots are kept, but without a slash `..` is just part
// of a file name.
it('keeps keys inside its folder', () => {
  expect(folder.catalogueFilePath('cache_player_series_../a b')).toBe(
    'cache/catalog_cache/cache_player_series_.._a_b.json',
  );
});

it('takes a list that is being read already once, and for its own key only', async () => {
  await lists.writeList(CHANNELS, items(3));
  await lists.writeList('cache_player_live_channels_b', items(2));
  // Holds one item where the file holds three, so the count tells which of the two was read.
  const early = {
    path: folder.catalogueFilePath(CHANNELS),
    list: Promise.resolve({ items: items(1), ending: null }),
  };
  // Only urgent reads look at the list under way; the others go through the work queue.
  const countOf = async (cache: typeof lists, key: string) =>
    (await cache.readCatalogueDiskCache(key, 'channel', HOUR_MS, { isUrgent: true }))?.items.length;
  const open = () => new CatalogueDiskCache<Items>({ ...cacheOptions, underWay: early });
  const cache = open();
  // The first read uses up the early list, so the second goes to the file. A new cache is opened
  // for the other key, so that its early list is still there to be refused for its path.
  expect([await countOf(cache, CHANNELS), await countOf(cache, CHANNELS)]).toEqual([1, 3]);
  expect(await countOf(open(), 'cache_player_live_channels_b')).toBe(2);
});
