/*
 * Measures what a catalogue of 230,000 entries costs the application: the time until its lists are
 * back on a second start, the processor time of a start, and heap, longest task and look-ups
 * around a refresh. A local provider serves the lists and can fall silent or change them. The
 * order of the steps matters: the first visit registers an account and fills the cache files, the
 * later starts read those files, and the lists change only in the last part, after the starts that
 * need them unchanged.
 */
import { readdirSync, readFileSync, utimesSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { loadavg } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';
import type { Services } from '#app/services.ts';
import { HOUR_MS } from '#core/days.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { longestTaskOf } from './longest_task.ts';
import { report } from './report.ts';
import { UnwatchedPage } from './unwatched_page.ts';

const FILMS = 150_000;
const SERIES = 30_000;
const CHANNELS = 50_000;
const STARTS = 5;
/** For a browser to come to rest, and for a page to start. */
const SETTLE_MS = 2000;
const REFRESHES = 3;
const START_MS = 30_000;
const LOOK_UPS = 20_000;

declare global {
  /** The real application's services, found in its React tree. */
  var services: Services;
}

/** A provider with lists as long and as rich as those of large subscriptions. */
async function startLargeProvider() {
  // Index 1 gives 7919, which is "63z" in base 36, padded with q to 27 characters. The addresses
  // thereby get a realistic length, which counts for file size and heap.
  const picture = (i: number) =>
    `https://pictures.example/w600_and_h900/${(i * 7919).toString(36).padStart(27, 'q')}.jpg`;
  const list = (count: number, row: (i: number) => object) =>
    JSON.stringify(Array.from({ length: count }, (_, i) => row(i)));
  // The letter runs through the alphabet and the number keeps names apart: index 27 becomes "B27".
  const categories = (count: number, name: string) =>
    list(count, (i) => ({
      category_id: String(i),
      category_name: `${name} ${String.fromCharCode(65 + (i % 26))}${i}`,
    }));
  const answers: Record<string, string> = {
    get_vod_categories: categories(200, 'Films'),
    get_series_categories: categories(100, 'Series'),
    get_live_categories: categories(300, 'Channels'),
    get_vod_streams: list(FILMS, (i) => ({
      stream_id: i + 1,
      name: `FR - Journey to island ${100_000 + i} (${1950 + (i % 70)}) FHD`,
      stream_icon: picture(i),
      category_id: String(i % 200),
      rating: (i % 100) / 10,
      added: String(1_600_000_000 + i * 60),
      container_extension: 'mkv',
      tmdb: 100_000 + i,
    })),
    get_series: list(SERIES, (i) => ({
      series_id: i + 1,
      name: `FR - Stories of harbour ${100_000 + i} (${1950 + (i % 70)})`,
      cover: picture(i),
      backdrop_path: [picture(i + 1)],
      plot: `In harbour ${i} nothing is as it seems, and whoever comes to stay soon finds out why. `.repeat(
        3,
      ),
      cast: 'Ada Brook, Ben Carter, Cleo Dunn, Dario Esposito',
      genre: 'Drama',
      releaseDate: `${1950 + (i % 70)}-01-01`,
      rating: (i % 100) / 10,
      category_id: String(i % 100),
      last_modified: String(1_600_000_000 + i * 60),
      episode_run_time: '52',
      tmdb: 100_000 + i,
    })),
    get_live_streams: list(CHANNELS, (i) => ({
      stream_id: i + 1,
      name: `FR| Channel ${100_000 + i} FHD`,
      stream_icon: picture(i),
      category_id: String(i % 300),
      epg_channel_id: `channel${i}.fr`,
    })),
  };
  // Holds the responses of a silent provider. They are never ended, so the application sees a
  // request that stays open and not an error.
  const waiting = new Set<ServerResponse>();
  const provider = {
    isSilent: false,
    address: '',
    /** Every tenth film, series and channel gets another picture. */
    changeLists() {
      // Works on the finished text instead of building the lists again. The count starts anew for
      // each list, so rows 0, 10, 20 and so on turn to .png. Only addresses under stream_icon and
      // cover match; backdrops and the category lists stay as they are.
      for (const [action, text] of Object.entries(answers)) {
        let count = 0;
        answers[action] = text.replace(/(?<="(?:stream_icon|cover)":"[^"]*)\.jpg/g, (end) =>
          count++ % 10 ? end : '.png',
        );
      }
    },
  };
  const server = createServer((request, response) => {
    // Read at each request, so switching the flag affects the next request but not one that is
    // already waiting.
    if (provider.isSilent) return void waiting.add(response);
    const action = new URL(request.url!, 'http://provider').searchParams.get('action') ?? '';
    response.setHeader('Content-Type', 'application/json');
    response.end(answers[action] ?? '{"user_info":{"auth":1,"status":"Active"},"server_info":{}}');
  });
  // The port is chosen by the system, so the address can be built only after the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  provider.address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return provider;
}

/** The application in a browser of its own. */
async function inApplication<Result>(host: HostProcess, run: (page: Page) => Promise<Result>) {
  const browser = await chromium.launch({ executablePath, args: ['--enable-precise-memory-info'] });
  try {
    const page = await browser.newPage();
    if (process.env.DEBUG_PAGE) page.on('console', (m) => console.log(m.text().slice(0, 300)));
    // Requests made through the context share their cookies with its pages, so what the host sets
    // here is already there when the page loads.
    await page.context().request.get(host.address);
    // Has to be registered before the navigation: React looks for the hook while its own script
    // loads and ignores one that comes later.
    await page.addInitScript(() => {
      // React reports its tree to this hook; the services are in a provider above all screens.
      interface Fiber {
        memoizedProps?: { services?: Services };
        child?: Fiber;
      }
      Object.assign(globalThis, {
        __REACT_DEVTOOLS_GLOBAL_HOOK__: {
          supportsFiber: true,
          // React keeps the returned number as the id of its renderer and passes it back with
          // every commit.
          inject: () => 1,
          onCommitFiberUnmount() {},
          onCommitFiberRoot(_: number, { current }: { current: Fiber }) {
            // Follows first children only, which is enough for a provider above all screens and
            // avoids walking the whole tree on each commit.
            for (let fiber: Fiber | undefined = current; fiber; fiber = fiber.child)
              if (fiber.memoizedProps?.services) globalThis.services = fiber.memoizedProps.services;
          },
        },
      });
    });
    await page.goto(host.origin);
    await page.waitForFunction(() => 'services' in globalThis);
    // The await matters: without it, the finally block would close the browser while the work is
    // still running.
    return await run(page);
  } finally {
    await browser.close();
  }
}

/** Runs in the page. Measures from the first script request until each list is in its store. */
async function timesOfStart({ channelFile, filmFile }: typeof fileNames) {
  // This function is sent to the page as text, so it can use only its argument and what exists in
  // the page, nothing from this module.
  const script = performance.getEntriesByType('resource').find(({ name }) => name.endsWith('.js'))!;
  const shownAfterMs = async (kind: string) => {
    for (let waitedMs = 0; waitedMs < 30_000; waitedMs += 100) {
      const [list] = performance.getEntriesByName(`catalogue.${kind}`);
      // Uses the time that the entry recorded, so the polling adds no error. An entry at 650 ms
      // with the script at 120 ms gives 530, even if it is noticed 90 ms later.
      if (list) return list.startTime - script.startTime;
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    throw new Error(`No ${kind} came.`);
  };
  // Waiting for one list after the other does not distort the second, since both times come from
  // the entries. It also keeps the plain reads below from competing with the start.
  const [channels, films] = [await shownAfterMs('channel'), await shownAfterMs('movie')];
  const plainMs = async (file: string) => {
    const begin = performance.now();
    // Without "no-store" the browser could answer from its own cache and make the yardstick look
    // faster.
    await (await fetch(`/files/cache/catalog_cache/${file}`, { cache: 'no-store' })).json();
    return performance.now() - begin;
  };
  return { channels, films, plain: await plainMs(channelFile), plainFilms: await plainMs(filmFile) };
}
/**
 * Sorts the given array in place and takes the element at half the length: index 2 of five starts,
 * index 1 of three refreshes.
 */
const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

const provider = await startLargeProvider();
const host = await HostProcess.start();
process.on('exit', () => host.process.kill());
const files = join(host.data, 'cache/catalog_cache');
console.log(`load before: ${loadavg()[0]!.toFixed(1)}`);

await inApplication(host, async (page) => {
  // The services are called directly, without the screens. Each step needs the one before: an
  // account, then its playlist, then the loaded catalogue.
  await page.evaluate(async (url) => {
    const { auth, http, onboardingState, playlists, catalogueStart } = services;
    await auth.register('bench@example.org', 'Correct-horse-1');
    await http.post('/playlists', {
      name: 'Large',
      type: 'XTREAM',
      url,
      username: 'a',
      password: 'b',
    });
    await onboardingState.markPostRegistrationCompleted();
    await playlists.loadPlaylists({ force: true });
    await catalogueStart.loadCatalogue();
  }, provider.address);
  // The browser may close only when three finished files exist, because the later starts read
  // them. Names ending in .tmp do not count.
  while (readdirSync(files).filter((name) => !name.endsWith('.tmp')).length < 3)
    await page.waitForTimeout(100);
});
const fileOf = (kind: RegExp) => readdirSync(files).find((name) => kind.test(name))!;
/**
 * Looked up once the files exist; both names are passed into the page, where they form the
 * addresses for the plain reads.
 */
const fileNames = { channelFile: fileOf(/live_channels.*json$/), filmFile: fileOf(/vod_movies.*json$/) };

// With no answer from the provider, the lists in the following starts can come only from what was
// stored.
provider.isSilent = true;
/**
 * The two series run one after the other, so they do not compete for the processor.
 */
const starts = { inOpenBrowser: await startAgain(true), withBrowser: await startAgain(false) };
async function startAgain(isBrowserOpen: boolean) {
  const all: Awaited<ReturnType<typeof timesOfStart>>[] = [];
  for (let time = 0; time < STARTS; time++) {
    // A new browser for each start, so no memory or compiled code of the previous process helps.
    const browser = await chromium.launch({ executablePath });
    if (isBrowserOpen) {
      // Opens a blank tab and lets it come to rest first, so the cost of the browser's first
      // window is not part of this variant.
      await (await browser.newBrowserCDPSession()).send('Target.createTarget', { url: 'about:blank' });
      await wait(SETTLE_MS);
    }
    const page = await UnwatchedPage.open(browser, host, '/', 'document');
    await wait(SETTLE_MS);
    // The entries stay in the page's timeline, so asking only after the pause loses nothing.
    all.push(await page.evaluate(timesOfStart, fileNames));
    await browser.close();
  }
  // Takes the median of each value on its own, so the four results may come from different starts.
  const middleOf = (what: keyof (typeof all)[0]) => middle(all.map((times) => times[what]));
  return {
    channels: middleOf('channels'),
    films: middleOf('films'),
    plain: middleOf('plain'),
    plainFilms: middleOf('plainFilms'),
  };
}
for (const [how, { channels, plain }] of [
  ['provider silent, browser open', starts.inOpenBrowser],
  ['while the browser opens its first window', starts.withBrowser],
] as const)
  report({
    what: `Second start until ${CHANNELS} channels are there, ${how}`,
    value: channels,
    unit: 'ms',
    yardstick: { what: 'reading and parsing their file', value: plain },
    goal: 'under 400 ms',
  });
report({
  what: `Second start until ${FILMS} films are there, provider silent, browser open`,
  value: starts.inOpenBrowser.films,
  unit: 'ms',
  yardstick: { what: 'reading and parsing their file', value: starts.inOpenBrowser.plainFilms },
  goal: 'under 1000 ms',
});

const [unchanged, silent]: number[][] = [[], []];
// Both kinds of start alternate, so a slow change in the machine's load touches both. The
// provider's lists are still the original ones, which is what makes the answering case an
// unchanged one.
for (let time = 0; time < REFRESHES; time++) {
  provider.isSilent = true;
  silent!.push(await processorTimeOfStart());
  provider.isSilent = false;
  unchanged!.push(await processorTimeOfStart());
}
report({
  what: 'Processor time of the page in the first 30 s of a start that finds all lists unchanged',
  value: middle(unchanged!),
  unit: 's',
  yardstick: { what: 'while the provider is silent', value: middle(silent!) },
  goal: 'at most 2 s more',
});
/** Of a start whose lists are old enough to be asked for again. */
async function processorTimeOfStart() {
  const old = new Date(Date.now() - HOUR_MS);
  // Moves only the modification times back by an hour; the contents stay, so the lists still match
  // those of the provider.
  for (const name of readdirSync(files)) utimesSync(join(files, name), old, old);
  const browser = await chromium.launch({ executablePath });
  await UnwatchedPage.open(browser, host, '/', 'document');
  await wait(START_MS);
  const { processInfo } = await (await browser.newBrowserCDPSession()).send('SystemInfo.getProcessInfo');
  await browser.close();
  // A browser can have several renderer processes. The busiest one is taken as the page, and
  // processes of other types count as 0. The times are in seconds and add up from the start of
  // each process.
  return Math.max(...processInfo.map(({ type, cpuTime }) => (type === 'renderer' ? cpuTime : 0)));
}

await inApplication(host, async (page) => {
  const session = await page.context().newCDPSession(page);
  const browser = page.context().browser()!;
  const heapMb = async () => {
    const { usedSize } = await session.send('Runtime.getHeapUsage');
    // Turns bytes into units of 2^20, as is done for the files below, so both can be compared.
    return usedSize / 2 ** 20;
  };
  // All three lists must be held before the refresh, or the heap would grow through a first load
  // instead.
  await page.waitForFunction(() => {
    const { films, series, liveTv } = services;
    return [films, series, liveTv].every(({ items }) => items.length > 0);
  });
  // The first screens are drawn by then: a refresh has nothing to do with them.
  provider.changeLists();
  await page.waitForTimeout(3000);
  await browser.startTracing(page, { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] });
  let isFresh = false;
  // Not awaited here, so that the loop below can read the heap while the refresh runs.
  const refresh = page
    .evaluate(async () => {
      const { films, series, liveTv } = services;
      await Promise.all([
        films.refreshItemsInBackground(),
        series.refreshItemsInBackground(),
        liveTv.refreshItemsInBackground(),
      ]);
      // The title indexes belong to the cost of a refresh, so their completion is awaited before
      // it counts as done.
      await films.titlesIndexed();
      await series.titlesIndexed();
    })
    .finally(() => {
      // Also set when the refresh fails. The loop then ends and the await after it throws the
      // error, instead of looping forever.
      isFresh = true;
    });
  let highestMb = 0;
  // Samples as fast as the session answers. A peak between two samples can be missed, so this is a
  // lower bound; one more sample follows after the refresh.
  while (!isFresh) highestMb = Math.max(highestMb, await heapMb());
  await refresh;
  highestMb = Math.max(highestMb, await heapMb());
  // Leaves work that the refresh has put off a second to appear in the trace.
  await page.waitForTimeout(1000);
  const longestTask = longestTaskOf(await browser.stopTracing());
  // Removes garbage first, so the next reading counts what the page really holds on to.
  await session.send('HeapProfiler.collectGarbage');
  const heldMb = await heapMb();

  const perLookUp = await page.evaluate((count) => {
    const { films, liveTv } = services;
    // Divides the whole time by the count, because a single look-up is too short for the clock.
    // The step of 7919 shares no factor with 50,000, so the 20,000 look-ups hit different rows
    // spread over the list. Counter 1 asks for row 7919, thus stream id 7920 and TMDB id 107919. A
    // miss throws, so a fast but empty answer cannot pass as a good time.
    const timed = (lookUp: (i: number) => unknown) => {
      const begin = performance.now();
      for (let i = 0; i < count; i++)
        if (!lookUp((i * 7919) % 50_000)) throw new Error(`Nothing is found for ${i}.`);
      return (performance.now() - begin) / count;
    };
    return {
      'stream id': timed((i) => films.byId(i + 1)),
      'TMDB id': timed((i) => films.lookups.byTmdbId(100_000 + i)[0]),
      title: timed((i) => films.lookups.byTitleKey(`journeytoisland${100_000 + i}`)[0]),
      'channel id': timed((i) => liveTv.channelByStreamId(i + 1)),
    };
  }, LOOK_UPS);
  // Adds up the bytes of all cache files as they lie on the disk, a measure of the data without
  // the cost of objects.
  const plainMb =
    readdirSync(files).reduce((sum, name) => sum + readFileSync(join(files, name)).length, 0) / 2 ** 20;
  for (const [what, value] of Object.entries(perLookUp))
    report({
      what: `Looking up by ${what}`,
      value,
      unit: 'ms',
      yardstick: { what: 'goal', value: 0.1 },
    });
  const ofFiles = { what: 'the files themselves', value: plainMb };
  report({
    what: 'Heap of the page, all lists held',
    value: heldMb,
    unit: 'MB',
    yardstick: ofFiles,
    goal: 'under 350 MB',
  });
  report({
    what: 'Heap at its highest during a refresh, garbage included',
    value: highestMb,
    unit: 'MB',
    yardstick: ofFiles,
    goal: 'under 350 MB',
  });
  report({
    what: 'Longest task of the page during a refresh, without the time of other programs',
    value: longestTask,
    unit: 'ms',
    yardstick: { what: 'parsing the channels at once', value: starts.inOpenBrowser.plain },
    goal: 'under 50 ms',
  });
});
console.log(`load after: ${loadavg()[0]!.toFixed(1)}`);
await host.dispose();
// The provider's server still listens and would keep the process alive, so the end is explicit.
process.exit();
