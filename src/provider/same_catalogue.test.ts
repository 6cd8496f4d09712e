import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { askWhole } from '#core/net/whole_answer.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { type Services, startServices } from '#local-services/index.ts';
import { MemoryStore } from '#local-services/store.ts';
import { addTestPlaylist, demoPlaylist, openTestAccount } from '#local-services/testing.ts';
import { decodeGuideTexts } from '#text/guide_texts.ts';
import type { Row } from '#text/row_values.ts';
import { categoryIdsOfVersion } from './catalogue/item_categories.ts';
import { withNewTitles } from './catalogue/listed_in_pages.ts';
import type { CatalogueItems, Film, LiveChannel, Series } from './catalogue/records.ts';
import type { CategoryRow } from './catalogue/rows.ts';
import { DeviceM3uCatalogue } from './m3u/device_m3u_catalogue.ts';
import { PortalClient } from './portal/portal_client.ts';
import { portalCredentials } from './portal/portal_credentials.ts';
import type { ProviderClient } from './provider_client.ts';
import { createProviderWork } from './provider_work.ts';
import { StreamHeaders } from './streams/stream_headers.ts';
import { XtreamClient } from './xtream/xtream_client.ts';
import { xtreamCredentials } from './xtream/xtream_credentials.ts';

let services: Services;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let xtream: XtreamClient;
let portal: PortalClient;
let m3u: DeviceM3uCatalogue;
const streamHeaders = new StreamHeaders();

beforeAll(async () => {
  [services, platform] = await Promise.all([
    startServices({ store: new MemoryStore(), provider: { entries: 3000 } }),
    createTestPlatform(),
  ]);
  const { provider } = services;
  const work = createProviderWork(platform);
  xtream = new XtreamClient({ platform, work });
  xtream.setCredentials(xtreamCredentials(provider.address, 'demo', 'demo', 'ts'));
  portal = new PortalClient({ platform, work, streamHeaders });
  portal.setPortalCredentials(portalCredentials(`${provider.address}/c`, '00:1A:79:00:00:01'));
  m3u = new DeviceM3uCatalogue({ platform, work, performanceTier: 'high' });
  m3u.setDeviceM3uAddress(
    `${provider.address}/get.php?username=demo&password=demo&type=m3u_plus`,
    'playlist',
  );
});
afterAll(async () => {
  for (const client of [xtream, portal, m3u]) client.dispose();
  await Promise.all([services.close(), platform.dispose()]);
});

/** Keeps only what a viewer sees, because category and series ids differ between the protocols. */
function shown(items: readonly (LiveChannel | Film | Series)[], categories: unknown) {
  const names = new Map((categories as CategoryRow[]).map((row) => [row.category_id, row.category_name]));
  return items.map((item) => ({
    name: item.name,
    category: names.get(item.categoryId!),
    rawNames: 'rawNames' in item && item.rawNames,
    versions: item.versions.map((version) => {
      const { quality, isBackup } = version;
      return [quality, isBackup, 'streamId' in version && version.streamId];
    }),
  }));
}

it('makes the same channels of all three protocols', async () => {
  const channels = (await xtream.fetchList('channel'))!.items;
  expect(channels.length).toBeGreaterThan(50);
  expect(channels.some(({ versions }) => versions.length > 2)).toBe(true);
  const expected = shown(channels, await xtream.playerApi('get_live_categories'));
  expect(shown((await portal.portalAllChannelsOnce())!, await portal.portalGenres())).toEqual(expected);
  const listed = (await m3u.fetchList('channel'))!.items;
  expect(shown(listed, await m3u.fetchCategories('channel'))).toEqual(expected);
});

it('makes the same films of all three protocols', async () => {
  const films = (await xtream.fetchList('movie'))!.items;
  expect(films.length).toBeGreaterThan(500);
  expect(films.some(({ versions }) => versions.length > 1)).toBe(true);
  const expected = shown(films, await xtream.playerApi('get_vod_categories'));
  const page = (await portal.loadPortalVodPage('*', 100_000))!;
  expect(shown(page.films, await portal.portalCategories('movie'))).toEqual(expected);
  const listed = (await m3u.fetchList('movie'))!.items;
  expect(shown(listed, await m3u.fetchCategories('movie'))).toEqual(expected);
});

it('makes the same films of a portal that is read category by category', async () => {
  const facts = (films: readonly CatalogueItems['movie'][]) =>
    films
      .map(({ name, versions }) => [name, ...versions.map(({ id }) => id)])
      .sort(([, one], [, other]) => Number(one) - Number(other));
  let films: readonly CatalogueItems['movie'][] = [];
  for (const { category_id } of (await portal.portalCategories('movie'))!) {
    const page = (await portal.loadPortalVodPage(category_id, 100_000))!;
    films = withNewTitles('movie', films, page.films);
  }
  expect(facts(films)).toEqual(facts((await xtream.fetchList('movie'))!.items));
});

it('files each film in all categories in which the provider lists it', async () => {
  const { catalogue } = services.provider;
  const placesOf = (categories: unknown, filed: readonly (readonly [category: string, film: number])[]) => {
    const names = new Map((categories as CategoryRow[]).map((row) => [row.category_id, row.category_name]));
    return filed.map(([category, film]) => `${names.get(category)}: ${film}`).sort();
  };
  const filedIn = (films: readonly Film[], categories: unknown) =>
    placesOf(
      categories,
      films.flatMap((film) =>
        film.versions.flatMap((version) =>
          categoryIdsOfVersion(film, version).map((id) => [id, version.id] as const),
        ),
      ),
    );
  const categories = await xtream.playerApi('get_vod_categories');
  const listed = [...catalogue.films()].flatMap((stream) =>
    stream.categoryIds.map((id) => [String(id), catalogue.filmId(stream)] as const),
  );
  const expected = placesOf(categories, listed);
  expect(filedIn((await xtream.fetchList('movie'))!.items, categories)).toEqual(expected);
  expect(filedIn((await m3u.fetchList('movie'))!.items, await m3u.fetchCategories('movie'))).toEqual(
    expected,
  );
  let films: readonly Film[] = [];
  const portalCategories = (await portal.portalCategories('movie'))!;
  for (const { category_id } of portalCategories)
    films = withNewTitles('movie', films, (await portal.loadPortalVodPage(category_id, 100_000))!.films);
  expect(filedIn(films, portalCategories)).toEqual(expected);
});

it('makes the same series of all three protocols', async () => {
  const series = (await xtream.fetchList('series'))!.items;
  expect(series.length).toBeGreaterThan(10);
  const expected = shown(series, await xtream.playerApi('get_series_categories'));
  const page = (await portal.loadPortalSeriesPage('*', 100_000))!;
  expect(shown(page.series, await portal.portalCategories('series'))).toEqual(expected);
  const listed = (await m3u.fetchList('series'))!.items;
  expect(shown(listed, await m3u.fetchCategories('series'))).toEqual(expected);
});

it('plays the same channel, film and episode in all three protocols', async () => {
  const [channel] = (await xtream.fetchList('channel'))!.items;
  const [film] = (await xtream.fetchList('movie'))!.items;
  const played = async (client: ProviderClient, series: Series) => {
    const { episodesBySeason } = (await client.seriesDetail(series.id))!;
    const { id, containerExtension } = episodesBySeason.get(1)![0]!;
    const { id: streamId, containerExtension: extension, categoryId } = film!;
    return {
      episodes: [...episodesBySeason].map(([season, list]) => [season, list.map((one) => one.episodeNum)]),
      channel: await playedStream(await client.liveStreamUrl(channel!.streamId)),
      film: await playedStream(await client.filmStreamUrl(streamId, extension ?? 'mp4', categoryId)),
      episode: await playedStream(await client.episodeStreamUrl(Number(id), containerExtension)),
    };
  };
  const expected = await played(xtream, (await xtream.fetchList('series'))!.items[0]!);
  const page = (await portal.loadPortalSeriesPage('*', 10))!;
  expect(await played(portal, page.series[0]!)).toEqual(expected);
  expect(await played(m3u, (await m3u.fetchList('series'))!.items[0]!)).toEqual(expected);
});

it('tells the same programmes in all three protocols', async () => {
  const channels = (await xtream.fetchList('channel'))!.items.filter(({ epgChannelId }) => epgChannelId);
  const streamIds = channels.slice(0, 3).map(({ streamId }) => streamId);
  const programmesOf = ({ title, start_timestamp }: Row) => [
    decodeGuideTexts([title])[0],
    new Date(Number(start_timestamp) * 1000).toISOString(),
  ];
  const told = async ({ guide }: ProviderClient) =>
    Promise.all(streamIds.map(async (id) => (await guide!.getShortEpg(id, 4))!.map(programmesOf)));
  const expected = await told(xtream);
  expect(expected.map(({ length }) => length)).toEqual([4, 4, 4]);
  expect(await told(portal)).toEqual(expected);
  // Portals that tell each channel's programmes only.
  services.weather.on('get_epg_info', { body: '{"js":{"data":[]}}' });
  const other = new PortalClient({ platform, work: createProviderWork(platform) });
  other.setPortalCredentials(portal.credentials);
  expect(await told(other)).toEqual(expected);
  other.dispose();

  // The guide of a list is read by the backend.
  const { call } = await openTestAccount(services, 'ada@example.org');
  await addTestPlaylist(call, demoPlaylist(services.provider.address, { type: 'M3U' }));
  // A busy machine may need longer than one call waits.
  const epg = await vi.waitUntil(async () => {
    const { epg } = (await call('POST /player/live/epg/batch', { streamIds })).data;
    return epg[streamIds[0]!] && epg;
  });
  const listed = streamIds.map((id) =>
    epg[id].slice(0, 4).map(({ title, start }: { title: string; start: string }) => [title, start]),
  );
  expect(listed).toEqual(expected);
});

it('finds the programmes of a server that tells nothing of single channels', async () => {
  const channels = (await xtream.fetchList('channel'))!.items.filter(({ epgChannelId }) => epgChannelId);
  const [{ streamId }] = channels as [LiveChannel];
  const expected = await xtream.guide.getShortEpg(streamId, 4);
  services.weather.on('get_short_epg', { body: '{"epg_listings":[]}' });
  const { call } = await openTestAccount(services, 'ben@example.org');
  await addTestPlaylist(call, demoPlaylist(services.provider.address, { type: 'XTREAM' }));
  const wish = async () => (await call('GET /explorer/all')).data.deviceEpg;
  expect(await wish()).toBeDefined();
  // The guide takes a moment, and is asked for again until it is there.
  const programmes = await vi.waitUntil(async () => {
    const { epg } = (await call('POST /player/live/epg/batch', { streamIds: [streamId] })).data;
    return epg[streamId];
  });
  expect(Date.parse(programmes[0].start) / 1000).toBe(Number(expected![0]!.start_timestamp));
  // The device need not collect it.
  expect(await wish()).toBeUndefined();
});

/** The provider's number of the file or channel that the player gets there. */
async function playedStream(address: string | null) {
  const headers = Object.entries(streamHeaders.streamHeadersFor(address!) ?? {});
  const { status, bytes } = await askWhole(platform.http, { address: address!, headers, maxBytes: 2000 });
  expect([status, bytes.length], address!).toEqual([200, 2000]);
  return Number.parseInt(new URL(address!).pathname.split('/').at(-1)!, 10);
}
