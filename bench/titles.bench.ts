/*
 * Measures how fast a film starts, then how a catalogue of 150,000 films is indexed and looked up,
 * all on one page that exposes its services as `watch`. The launches come first, with the films
 * that the sign-in brings, each in turn with libmpv alone. The page then switches to a large local
 * provider, and a refresh of that list is traced. The lookups come last because they need the
 * finished index. A wrong count or a missing film throws, so no indexing figures are reported for
 * an incomplete index.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { loadavg } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { pathTo } from '#core/net/path_to.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { SIZE, startAlone } from './libmpv_alone.ts';
import { longestTaskOf } from './longest_task.ts';
import { report, timed } from './report.ts';

const FILMS = 150_000;
const LOOKUPS = 1000;
const LAUNCHES = 9;
const PASSWORD = 'correct horse';
const TRACE = { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] };

/**
 * Sorts in place, which is fine for arrays that are only read here. Of nine launches it takes
 * index 4, the fifth fastest.
 */
const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

/** Films without TMDB ids, a fifth of them in a category that is named after a platform. */
async function startLargeProvider() {
  // Everything derives from the index, so the lookups can compute what they expect. Film 149 has
  // the id 150, the number 100149, the year 1950 + 149 % 77 = 2022 and category 4. Category 0
  // receives each fifth film, 30,000 in all.
  const films = Array.from({ length: FILMS }, (_, i) => ({
    stream_id: i + 1,
    name: `FR - Journey to island ${100_000 + i} (${1950 + (i % 77)}) FHD`,
    stream_icon: `https://pictures.example/${i}.jpg`,
    category_id: String(i % 5),
    added: String(1_600_000_000 + i * 60),
  }));
  const responses: Record<string, string> = {
    get_vod_streams: JSON.stringify(films),
    get_vod_categories: '[{"category_id":"0","category_name":"NETFLIX"}]',
  };
  // Only the films and their categories have content; other actions get an empty list. A request
  // without an action gets the account status.
  const server = createServer((request, response) => {
    const action = new URL(request.url!, 'http://provider').searchParams.get('action');
    response.end(action ? (responses[action] ?? '[]') : '{"user_info":{"auth":1,"status":"Active"}}');
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

const host = await HostProcess.start();
// An error thrown below never reaches the `dispose` at the end, so this handler ends the host on
// that way out too.
process.on('exit', () => host.process.kill());
await buildPage('e2e/support/watch_page');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: SIZE });
// The account has to exist before the page signs in with the same address and password.
await fetch(`${host.services}/weather/accounts`, {
  method: 'POST',
  body: JSON.stringify({ email: 'ada@example.org', password: PASSWORD }),
});
await page.goto(host.address);
await page.goto(`${host.origin}/watch_page/index.html`);
await page.waitForFunction(() => 'watch' in globalThis);
await page.evaluate((password) => watch.signIn('ada@example.org', password, 'demo'), PASSWORD);
await page.evaluate(() => watch.services.films.loadItems({ force: true }));
console.log(`Load of this machine: ${loadavg()[0]!.toFixed(1)}`);

// In turn, so that other work on this machine slows both alike.
const launches: number[] = [];
const launchesAlone: number[] = [];
for (let index = 0; index < LAUNCHES; index++) {
  const { ms, address } = await page.evaluate(async (at) => {
    const { services } = watch;
    const request = { kind: 'film', film: services.films.items[at]! } as const;
    // Prefetching comes before the clock starts, so finding the address is not part of the figure.
    await services.launcher.prefetch(request);
    const begin = performance.now();
    // The promise is kept and awaited only after the player has been left, so a round ends with
    // its launch completed. The callback below is set in the same synchronous stretch, before any
    // later event can arrive.
    const played = services.launcher.play(services, request);
    await new Promise<void>((resolve) => {
      watch.onPicture = resolve;
    });
    const result = { ms: performance.now() - begin, address: watch.page.launch.streamUrl };
    watch.page.exitPlayer();
    await played;
    return result;
  }, index);
  launches.push(ms);
  await wait(500);
  // The variable lives outside the timed function so that the player can be closed once the clock
  // has stopped.
  let player: ReturnType<typeof startAlone> | undefined;
  // A single run makes the median that run itself. Unlike a reused player, this one is created
  // within the timed part.
  launchesAlone.push(
    await timed(1, () => {
      player = startAlone({ isLive: false });
      return player.open(address);
    }),
  );
  await player?.close();
}
report({
  what: 'From Play to the picture of a film whose address is known',
  value: middle(launches),
  unit: 'ms',
  yardstick: { what: 'libmpv alone', value: middle(launchesAlone) },
  goal: 'at most 80 ms more',
});

// The function runs in the page and cannot see variables of this process, so the address and the
// path travel as its argument. The provider is listening before the function starts.
await page.evaluate(
  async ({ url, path }) => {
    const { http, playlists, playlistSwitcher, films } = watch.services;
    const playlist = {
      name: 'Large',
      type: 'XTREAM' as const,
      url,
      username: 'a',
      password: 'b',
      preValidated: true,
    };
    await http.post(path, playlist);
    await playlists.loadPlaylists({ force: true });
    // The id comes from the list that was reloaded just before, as the new playlist would not be
    // found in an older one.
    await playlistSwitcher.switchPlaylist(playlists.playlists.find(({ name }) => name === 'Large')!.id, {
      force: true,
    });
    await films.titlesIndexed();
  },
  { url: await startLargeProvider(), path: pathTo('/playlists', { pre_validated: '1' }) },
);
// Switching alone is not enough: the traced refresh should start from a complete catalogue, with
// the first indexing out of the way.
await page.waitForFunction(() => watch.services.films.canTellMissing);
await wait(3000);

// A refresh builds the title index again, and the hub follows.
await browser.startTracing(page, TRACE);
const platformTitles = await page.evaluate(async () => {
  const { films, hubs } = watch.services;
  await films.refreshItemsInBackground();
  await films.titlesIndexed();
  await hubs.ensureKindIndexed('movie');
  // One more second within the trace catches work that trails behind the index.
  await new Promise((resolve) => setTimeout(resolve, 1000));
  return hubs.platformPage('netflix', 'movie')?.count;
});
const longestTask = longestTaskOf(await browser.stopTracing());
// The expected count is 150,000 / 5 = 30,000. A platform page that does not exist gives undefined
// and fails here as well.
if (platformTitles !== FILMS / 5) throw new Error(`The platform page has ${platformTitles} titles.`);

const { lookupsMs, scanMs } = await page.evaluate(async (count) => {
  const { films, catalogueMatcher } = watch.services;
  // Steps of 149 spread the queries over the list; the last is 999 * 149 = 148,851, still below
  // 150,000. The titles lack the prefix and the quality mark of the listed names. The provider
  // sends no TMDB ids, so title and year have to decide.
  const queries = Array.from({ length: count }, (_, n) => {
    const i = n * 149;
    return { kind: 'movie', title: `Journey to Island ${100_000 + i}`, tmdbId: i + 1, year: 1950 + (i % 77) };
  });
  // The index is warmed for these titles beforehand, so the clock covers the lookups alone.
  await catalogueMatcher.warmTitleIndex(queries.map(({ title }) => title));
  const begin = performance.now();
  // `every` stops at the first film that is not listed, and the error prevents a time for fewer
  // lookups than reported.
  if (!queries.every((query) => catalogueMatcher.availability(query) === 'listed'))
    throw new Error('A film is missing.');
  const between = performance.now();
  // No name equals this word, so the search runs through the whole list and lowercases each name
  // on the way.
  films.items.some(({ name }) => name.toLowerCase() === 'absent');
  return { lookupsMs: between - begin, scanMs: performance.now() - between };
}, LOOKUPS);
const yardstick = { what: 'one search through the list', value: scanMs };
report({
  what: `Longest task while ${FILMS} films are indexed and their hub is built`,
  value: longestTask,
  unit: 'ms',
  yardstick,
  goal: 'under 50 ms',
});
report({
  what: `${LOOKUPS} lookups by title and year`,
  value: lookupsMs,
  unit: 'ms',
  yardstick,
  goal: 'under 20 ms',
});
await browser.close();
await host.dispose();
process.exit();
