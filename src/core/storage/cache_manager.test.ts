/*
 * Tests CacheManager on a test platform with real boxes, secrets and files behind it, and with a
 * clock that moves only when a test changes `now`. A fresh platform and an initialized manager are
 * made before each test. Work done at start, such as sweeping, migrating or joining the second
 * box, is checked by restarting the host on the same data and looking at what the new manager
 * finds.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { Failure } from '#platform/contract.ts';
import { CacheManager } from './cache_manager.ts';
import { cacheKey } from './cache_type.ts';
import { CatalogueFolder } from './catalogue_folder.ts';

type TestPlatform = Awaited<ReturnType<typeof createTestPlatform>>;
let platform: TestPlatform;
/**
 * Shared by the managers and catalogue folders made here, and not reset between tests, so tests
 * may rely only on differences in time.
 */
let now = 1_000 * DAY_MS;

function createManager(on: TestPlatform, backendOrigin = 'https://one.example') {
  const clock = () => now;
  const catalogueFolder = new CatalogueFolder(on.files, clock);
  return new CacheManager({ platform: on, catalogueFolder, backendOrigin, now: clock });
}
/** Ends the host and starts it again on the same data. */
async function restart(backendOrigin?: string) {
  // Taken before the stop and handed to the next platform. Because `platform` is reassigned,
  // `afterEach` disposes the one that runs last.
  const { data } = platform;
  await platform.stop();
  platform = await createTestPlatform({ data });
  const cache = createManager(platform, backendOrigin);
  await cache.initialize();
  return cache;
}
let cache: CacheManager;
beforeEach(async () => {
  platform = await createTestPlatform();
  cache = createManager(platform);
  await cache.initialize();
});
afterEach(() => platform.dispose());

describe('age', () => {
  // The rows sit on the exact limits. A playlist is no longer fresh at 15 minutes but stays
  // readable until 7 days, while a calendar goes from fresh to gone at 2 hours.
  it.each([
    ['calendar', 2 * HOUR_MS - 1, 'fresh'],
    ['calendar', 2 * HOUR_MS, 'gone'],
    ['playlists', 15 * MINUTE_MS, 'old'],
    ['playlists', 7 * DAY_MS - 1, 'old'],
    ['playlists', 7 * DAY_MS, 'gone'],
    ['pinnedChannels', 8 * DAY_MS, 'fresh'],
    ['watchProgress', 400 * DAY_MS, 'fresh'],
  ] as const)('%s after %d ms are %s', async (type, age, state) => {
    const key = cacheKey(type, 'p1');
    await cache.setCached(key, ['data'], type);
    now += age;
    // This read has to come first: for an entry that is too old it also deletes it, which is why
    // the two reads after it find nothing even when expiry is ignored.
    expect(await cache.getCached(key)).toEqual(state === 'fresh' ? ['data'] : null);
    const kept = state === 'gone' ? null : { ageMs: age, data: ['data'] };
    expect(await cache.readCachedWithAge(key)).toEqual(kept);
    expect(await cache.getCached(key, { ignoreExpiry: true })).toEqual(kept && ['data']);
    // Three reads give a sum of 2, because `readCachedWithAge` counts neither a hit nor a miss.
    expect([cache.writes, cache.hits + cache.misses]).toEqual([1, 2]);
  });

  it('lets the next start sweep what nobody asked for', async () => {
    await cache.setCached('cache_epg_batch_a', 1, 'epgBatch');
    await cache.setCached('cache_explorer', 2, 'explorer');
    now += 13 * HOUR_MS;
    expect(await (await restart()).allCacheKeys()).toEqual(expect.not.arrayContaining(['cache_epg_batch_a']));
  });
});

it.each([
  ['outdated', 0, () => cache.outdateCachedByPrefix('cache_calendar')],
  ['dropped for its age', 2 * HOUR_MS, () => cache.getCached('cache_calendar_a')],
])('keeps what is stored while the entry before it is being %s', async (_, age, change) => {
  const key = 'cache_calendar_a';
  const box = (await cache.ensureCacheOpen())!;
  const read = box.get;
  await cache.setCached(key, 'old', 'calendar');
  now += age;
  // Slips a write in between the manager's read of the entry and its change. `setCached` cancels
  // the pending update, so neither the outdated copy nor the removal lands on top of 'new'.
  box.get = async (name) => {
    const entry = await read(name);
    await cache.setCached(key, 'new', 'calendar');
    return entry;
  };
  await change();
  // Without this the final read would itself store 'new' and the check would prove nothing.
  box.get = read;
  expect(await cache.getCached(key)).toBe('new');
});

it('asks again for what was stored while the clock was ahead, and loses nothing of it', async () => {
  // The entries get a `savedAt` two hours ahead of the clock used for reading. Instead of an age
  // of minus two hours, the categories report 6 hours, which is no longer fresh but still
  // readable.
  now += 2 * HOUR_MS;
  await cache.setCached('cache_player_live_cats_a', 'answer', 'playerLiveCategories');
  await cache.setCached('cache_categories_order_a', 'choice', 'categoriesOrder');
  now -= 2 * HOUR_MS;
  expect(await cache.getCached('cache_player_live_cats_a')).toBeNull();
  expect(await cache.readCachedWithAge('cache_player_live_cats_a')).toMatchObject({
    ageMs: 6 * HOUR_MS,
    data: 'answer',
  });
  expect(await cache.getCached('cache_categories_order_a')).toBe('choice');
});

describe('purges', () => {
  beforeEach(async () => {
    await cache.setCached('cache_playlists', 1, 'playlists');
    await cache.setCached('cache_calendar_a', 2, 'calendar');
    await cache.setCached('cache_calendar_b', 3, 'calendar');
    await cache.setCached('cache_favorites_a', 4, 'favorites');
    await cache.writeMarker('_cache_locale_stamp', 'fr');
    // Download records do not go through `setCached`; they are put into the box directly, without
    // a type or a time.
    await (await cache.ensureCacheOpen())!.put('download_entry_1', { title: 'film' });
  });
  // Leaves out markers, including those the manager writes at start, so the fixture counts as
  // five: four cache entries and one download.
  const entries = async (of = cache) =>
    (await of.allCacheKeys()).filter((key) => !key.startsWith('_')).sort();

  it('by prefix count entries and spare the rest', async () => {
    expect(await cache.deleteCachedByPrefix('cache_calendar')).toBe(2);
    // The empty prefix matches the two entries left, playlists and favorites. The marker and the
    // download are filtered out before matching, so they are neither counted nor deleted.
    expect(await cache.deleteCachedByPrefix('')).toBe(2);
    expect(await entries()).toEqual(['download_entry_1']);
    expect(await cache.readMarker('_cache_locale_stamp')).toBe('fr');
  });

  it('spare downloads, what a viewer made and the lists of one playlist when the cache is cleared', async () => {
    const kept = ['cache_categories_order_b', 'cache_player_live_cats_a'];
    await cache.setCached(kept[0]!, ['News'], 'categoriesOrder');
    await cache.setCached(kept[1]!, [], 'playerLiveCategories');
    await cache.setCached('cache_player_live_cats_b', [], 'playerLiveCategories');
    // Of the entries for playlist b, the calendar and the live categories go, but the category
    // order stays because its key counts as personal.
    await cache.clearCacheExceptFor('a');
    const own = ['cache_calendar_a', 'cache_favorites_a', 'cache_playlists', 'download_entry_1'];
    expect(await entries()).toEqual([...own, ...kept].sort());
  });

  it('drop what came from another backend', async () => {
    // The first start already stamped the box with this origin, so an unchanged origin drops
    // nothing. The other origin then costs the playlists and both calendars.
    expect(await entries(await restart())).toHaveLength(5);
    expect(await entries(await restart('https://two.example'))).toEqual([
      'cache_favorites_a',
      'download_entry_1',
    ]);
  });

  it('drop playlists of an older version, whose catalogue is read anew', async () => {
    const films = cacheKey('playerVodMovies', 'a');
    const lists = () => new CatalogueFolder(platform.files, () => now);
    await platform.files.write(lists().catalogueFilePath(films), new Uint8Array(1));
    await platform.files.touch(lists().catalogueFilePath(films), now);
    expect(await lists().catalogueCacheFileAge(films)).toBe(0);
    // A version below the current schema makes the next start remove the playlists entry and
    // outdate the catalogue files.
    await cache.writeMarker('_cache_schema_version', 1);
    expect(await entries(await restart())).toEqual([
      'cache_calendar_a',
      'cache_calendar_b',
      'cache_favorites_a',
      'download_entry_1',
    ]);
    // The file is still there; its age has gone from 0 to 12 hours, so it is due to be loaded
    // again.
    expect(await lists().catalogueCacheFileAge(films)).toBe(12 * HOUR_MS);
  });
});

// Categories of another playlist go once their time to live is over, between 11 and 13 hours here.
// A film list under a catalogue key goes whatever its age, and types outside the catalogue are
// left alone.
it.each([
  ['cache_player_vod_cats_other', 'playerVodCategories', 11 * HOUR_MS, true],
  ['cache_player_vod_cats_other', 'playerVodCategories', 13 * HOUR_MS, false],
  ['cache_player_vod_cats_active', 'playerVodCategories', 13 * HOUR_MS, true],
  ['cache_player_vod_movies_other', 'playerVodMovies', MINUTE_MS, false],
  ['cache_monitoring_other', 'monitoring', DAY_MS, true],
  ['cache_explorer', 'explorer', DAY_MS, true],
] as const)('with another playlist active, %s (%s) after %d ms stays: %s', async (key, type, age, stays) => {
  await cache.setCached(key, [], type);
  now += age;
  expect(await cache.purgeInactivePlaylistCatalogues('active')).toBe(stays ? 0 : 1);
  expect((await cache.allCacheKeys()).includes(key)).toBe(stays);
});

describe('a box that does not open', () => {
  const download = { title: 'film' };
  beforeEach(async () => {
    await (await cache.ensureCacheOpen())!.put('download_entry_1', download);
  });

  it('is left alone when the secure store fails, and the application goes on without', async () => {
    const { data } = platform;
    await platform.stop();
    platform = await createTestPlatform({ data });
    const read = platform.secrets.read;
    // The failure comes before a new key could be generated and stored, so the old key survives
    // and opens the box again below.
    platform.secrets.read = () => Promise.reject(new Failure('unavailable'));
    const closed = createManager(platform);
    await expect(closed.initialize()).rejects.toThrow();
    await closed.setCached('cache_playlists', 1, 'playlists');
    await closed.deleteCached('cache_playlists');
    expect(await closed.getCached('cache_playlists')).toBeNull();
    expect(await closed.deleteCachedByPrefix('cache')).toBe(0);

    platform.secrets.read = read;
    const next = createManager(platform);
    await next.initialize();
    expect(await (await next.ensureCacheOpen())!.get('download_entry_1')).toEqual(download);
  });

  it.each([
    ['comes back with what was stored meanwhile', false, ['old', 'new', download]],
    ['comes back empty if the account was cleared meanwhile', true, [null, 'new', undefined]],
  ])('%s, after the system keyring was locked', async (_, isCleared, expected) => {
    await cache.setCached('cache_explorer', 'old', 'explorer');
    // Sends the next manager to the second box, which has a key of its own. The override is lost
    // at the restart, where the first box opens and takes over the contents of the second.
    platform.secrets.areLocked = async () => true;
    const second = createManager(platform);
    await second.initialize();
    expect(await second.getCached('cache_explorer')).toBeNull();
    // Leaves a marker in the second box. On joining, it empties the first box, downloads included,
    // before 'new' is copied over.
    if (isCleared) await second.clear();
    await second.setCached('cache_playlists', 'new', 'playlists');

    const joined = await restart();
    const found = [
      await joined.getCached('cache_explorer'),
      await joined.getCached('cache_playlists'),
      await (await joined.ensureCacheOpen())!.get('download_entry_1'),
    ];
    expect(found).toEqual(expected);
    // The second box and its key are dropped after joining, so a further start does not copy the
    // deleted entry back.
    await joined.deleteCached('cache_playlists');
    expect(await (await restart()).getCached('cache_playlists')).toBeNull();
  });

  it('starts anew when its key is lost', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // With no stored key a new one is made, which cannot read the old contents, so the download is
    // gone as well.
    await platform.secrets.delete('hive_encryption_key');
    const fresh = await restart();
    await fresh.setCached('cache_playlists', 1, 'playlists');
    expect(await fresh.getCached('cache_playlists')).toBe(1);
    expect(await fresh.allCacheKeys()).not.toContain('download_entry_1');
  });

  it('says so when it was never asked to open', async () => {
    // Unlike a box that failed to open, a forgotten `initialize()` is an error and not a cache
    // miss.
    await expect(createManager(platform).getCached('cache_playlists')).rejects.toThrow('initialize()');
  });
});
