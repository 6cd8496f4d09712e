/*
 * Measures what a playlist of 450,000 entries costs on the device. The list is made once, served
 * from a local server and stored through the platform, and then a worker reads it in two ways:
 * merely splitting it into lines, which is the yardstick, and building the catalogue. A last run
 * goes the whole way from the address to the three lists. Each step gets a browser of its own, so
 * its peak memory is not mixed with that of another.
 */
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium } from '@playwright/test';
import { startProvider } from '#local-services/provider/index.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { report } from './report.ts';
import { UnwatchedPage } from './unwatched_page.ts';

const ENTRIES = 450_000;
const TIMES = 3;

/**
 * Builds the longest list that the application accepts. The demo provider's addresses
 * would exceed the size limit.
 */
async function createPlaylist() {
  const provider = await startProvider({ entries: ENTRIES, pictures: () => 'http://p' });
  const answer = await fetch(`${provider.address}/get.php?username=demo&password=demo&type=m3u_plus`);
  // Swaps the provider's address for a shorter one and drops empty attributes, which keeps the
  // number of entries but saves bytes in each.
  const text = (await answer.text()).replaceAll(provider.address, 'http://tv').replaceAll(' tvg-id=""', '');
  await provider.close();
  return Buffer.from(text);
}

/** A page in a browser of its own, and the most memory that it and its workers took. */
async function inPage<Result>(host: HostProcess, run: (page: UnwatchedPage) => Promise<Result>) {
  const browser = await chromium.launch({ executablePath });
  try {
    const page = await UnwatchedPage.open(browser, host, '/m3u_page/index.html', 'm3u');
    const result = await run(page);
    // Has to happen before the browser closes, because the entries in `/proc` vanish with its
    // processes.
    const session = await browser.newBrowserCDPSession();
    const { processInfo } = await session.send('SystemInfo.getProcessInfo');
    // `VmHWM` is the peak of a process's resident memory in kB, so 524,288 becomes 512 MB. Workers
    // live in the renderer of their page and are included.
    const peaks = processInfo
      .filter(({ type }) => type === 'renderer')
      .map(({ id }) => Number(/VmHWM:\s*(\d+)/.exec(readFileSync(`/proc/${id}/status`, 'utf8'))?.[1]) / 1024);
    return { ...result, peakMb: Math.max(...peaks) };
  } finally {
    await browser.close();
  }
}

/** Runs the job in a worker and returns the median of several runs. */
const inWorker = (host: HostProcess, job: 'build' | 'readAndSplit') =>
  inPage(host, (page) =>
    page.evaluate(
      async ([name, times]) => {
        const all: { ms: number; longestTaskMs: number }[] = [];
        for (let time = 0; time < times; time++) {
          // `result` is the time that the job took by its own clock in the worker, without the way
          // there and back. `longestTaskMs` comes from the page.
          const { result, longestTaskMs } = await m3u.measure(() =>
            m3u.work.run(name, { file: 'cache/list.m3u' }),
          );
          all.push({ ms: result, longestTaskMs });
        }
        // Of 3 runs this is index 1. Both numbers come from that same run and are not medians of
        // their own.
        return all.sort((a, b) => a.ms - b.ms)[Math.floor(times / 2)]!;
      },
      [job, TIMES] as const,
    ),
  );

const playlist = await createPlaylist();
const server = createServer((_, response) => response.end(playlist));
// Port 0 lets the system choose a free one, which is known only once the server listens.
await once(server.listen(0, '127.0.0.1'), 'listening');
const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/list.m3u`;
await buildPage('bench/m3u_page');
const host = await HostProcess.start();

// Only stores the file for the two jobs below. In a separate browser, the download does not raise
// their peak.
await inPage(host, (page) =>
  page.evaluate(async (address) => {
    const { body } = await m3u.platform.http.request({ address });
    await m3u.platform.files.write('cache/list.m3u', await new Response(body).bytes());
    // `inPage` spreads the result into an object, so there has to be one, even if empty.
    return {};
  }, address),
);
const split = await inWorker(host, 'readAndSplit');
const built = await inWorker(host, 'build');
const loaded = await inPage(host, (page) =>
  page.evaluate(async (address) => {
    m3u.catalogue.setDeviceM3uAddress(address, 'bench');
    return m3u.measure(async () => {
      // In the order in which the last but one report names the counts: films, series, channels.
      const kinds = ['movie', 'series', 'channel'] as const;
      const lists = await Promise.all(kinds.map((kind) => m3u.catalogue.fetchList(kind)));
      return lists.map((list) => list?.items.length ?? 0);
    });
  }, address),
);
await host.dispose();
server.close();

const what = `${ENTRIES.toLocaleString('en')} entries (${Math.round(playlist.length / 2 ** 20)} MB)`;
const yardstick = 'read and split into lines';
report({
  what: `Catalogue of ${what}`,
  value: built.ms,
  unit: 'ms',
  yardstick: { what: yardstick, value: split.ms },
  goal: 'at most 4 times that',
});
report({
  what: 'Most memory of the page and its workers',
  value: built.peakMb,
  unit: 'MB',
  yardstick: { what: yardstick, value: split.peakMb },
});
report({
  what: `Downloaded, made a catalogue and shown: ${loaded.result.join(' + ')} films, series and channels`,
  value: loaded.ms,
  unit: 'ms',
  yardstick: { what: yardstick, value: split.ms },
  goal: 'at most 4000 ms',
});
report({
  what: 'Longest task of the page meanwhile (0: none of 50 ms)',
  value: loaded.longestTaskMs,
  unit: 'ms',
  yardstick: { what: yardstick, value: split.longestTaskMs },
  goal: 'under 50 ms',
});
