/*
 * Reads the catalogue of one local provider over three protocols and expects the same lists from
 * each. The Xtream answer is the yardstick: a test first checks that it is big enough to prove
 * something, then compares the portal's and the M3U playlist's lists with it. The provider, the
 * platform and the three clients are set up once and shared by all tests, so whatever a client
 * keeps from one test is still there in the next.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Provider, startProvider } from '#local-services/provider/index.ts';
import type { LiveChannel, SeriesItem, VodMovie } from './catalogue/records.ts';
import type { CategoryRow } from './catalogue/rows.ts';
import type { SeriesDetail } from './catalogue/series_detail.ts';
import { DeviceM3uCatalog } from './m3u/device_m3u_catalog.ts';
import { portalCredentials } from './portal/portal_credentials.ts';
import { StalkerPortalClient } from './portal/stalker_portal_client.ts';
import { createSourceWork } from './source_work.ts';
import { parseXtreamSeriesInfo } from './xtream/series_info.ts';
import { XtreamClient } from './xtream/xtream_client.ts';
import { xtreamCredentials } from './xtream/xtream_credentials.ts';

let provider: Provider;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let xtream: XtreamClient;
let portal: StalkerPortalClient;
let m3u: DeviceM3uCatalog;

beforeAll(async () => {
  // The provider has to be up before the clients get their credentials, because its address is
  // part of each of them.
  [provider, platform] = await Promise.all([startProvider({ entries: 3000 }), createTestPlatform()]);
  const work = createSourceWork(platform);
  xtream = new XtreamClient({ platform, work });
  xtream.setCredentials(xtreamCredentials(provider.address, 'demo', 'demo'));
  portal = new StalkerPortalClient({ platform, work });
  portal.setPortalCredentials(portalCredentials(`${provider.address}/c`, '00:1A:79:00:00:01'));
  m3u = new DeviceM3uCatalog({ platform, work, performanceTier: 'high' });
  // The playlist is asked for with the same account as the Xtream client, so both describe the
  // same catalogue.
  m3u.setDeviceM3uSource(`${provider.address}/get.php?username=demo&password=demo&type=m3u_plus`, 'playlist');
});
afterAll(async () => {
  // The clients go first, since they work through the platform and talk to the provider that are
  // closed next.
  for (const client of [xtream, portal, m3u]) client.dispose();
  await Promise.all([provider.close(), platform.dispose()]);
});

/** Keeps only what a viewer sees, because category and series ids differ between the protocols. */
function shown(items: readonly (LiveChannel | VodMovie | SeriesItem)[], categories: unknown) {
  // Each protocol brings its own category list, so ids are turned into names before anything is
  // compared. An id that is missing from the list gives undefined.
  const names = new Map((categories as CategoryRow[]).map((row) => [row.category_id, row.category_name]));
  return items.map((item) => ({
    name: item.name,
    category: names.get(item.categoryId!),
    rawNames: 'rawNames' in item && item.rawNames,
    versions: item.resolutions.map((version) => {
      // Stream ids are compared, unlike those of series and categories: the M3U reader takes them
      // from the provider's own number in the address. A version without one gives false.
      const { quality, isBackup } = version;
      return [quality, isBackup, 'streamId' in version && version.streamId];
    }),
  }));
}

it('makes the same channels of all three protocols', async () => {
  const channels = (await xtream.fetchList('channels'))!.items;
  // Two empty lists would be equal too, so the size is checked before the comparison.
  expect(channels.length).toBeGreaterThan(50);
  // At least one channel must have three or more versions, or the grouping of versions would
  // hardly be tested.
  expect(channels.some(({ resolutions }) => resolutions.length > 2)).toBe(true);
  const expected = shown(channels, await xtream.playerApi('get_live_categories'));
  // The order counts as well, because toEqual compares arrays position by position.
  expect(shown((await portal.portalAllChannelsOnce())!, await portal.portalGenres())).toEqual(expected);
  const listed = (await m3u.fetchList('channels'))!.items;
  expect(shown(listed, await m3u.fetchCategories('channels'))).toEqual(expected);
});

it('makes the same films of all three protocols', async () => {
  const films = (await xtream.fetchList('movies'))!.items;
  expect(films.length).toBeGreaterThan(500);
  expect(films.some(({ resolutions }) => resolutions.length > 1)).toBe(true);
  const expected = shown(films, await xtream.playerApi('get_vod_categories'));
  // The limit is far above the 3000 entries of the provider, so reading ends with the category and
  // one page holds all films.
  const page = (await portal.loadPortalVodPage('*', 100_000))!;
  expect(shown(page.films, await portal.portalCategories('movies'))).toEqual(expected);
  const listed = (await m3u.fetchList('movies'))!.items;
  expect(shown(listed, await m3u.fetchCategories('movies'))).toEqual(expected);
});

it('makes the same series of all three protocols, with the same episodes', async () => {
  const series = (await xtream.fetchList('series'))!.items;
  expect(series.length).toBeGreaterThan(10);
  const expected = shown(series, await xtream.playerApi('get_series_categories'));
  const page = (await portal.loadPortalSeriesPage('*', 100_000))!;
  expect(shown(page.series, await portal.portalCategories('series'))).toEqual(expected);
  const listed = (await m3u.fetchList('series'))!.items;
  expect(shown(listed, await m3u.fetchCategories('series'))).toEqual(expected);

  // Leaves pairs of a season and its episode numbers, such as [1, [1, 2, 3]]; titles and ids are
  // not compared.
  const episodes = ({ episodesBySeason }: SeriesDetail) =>
    [...episodesBySeason].map(([season, list]) => [season, list.map(({ episodeNum }) => episodeNum)]);
  // The lists were just found equal in order, so index 0 is the same series in each. Its id
  // differs between them, which is why every client is asked with the id from its own list.
  const info = episodes(parseXtreamSeriesInfo((await xtream.fetchXtreamSeriesInfo(series[0]!.seriesId))!));
  expect(episodes((await portal.portalSeriesInfo(page.series[0]!.seriesId))!)).toEqual(info);
  // The M3U catalogue keeps series in the form of the Xtream answer, so the same parser reads
  // both.
  const kept = await m3u.deviceSeriesInfo(listed[0]!.seriesId);
  expect(episodes(parseXtreamSeriesInfo(kept!))).toEqual(info);
});
