/*
 * Times the way of a list of 100,000 films: decoding and grouping it in Node and in a worker of
 * Chromium, then fetching, grouping and storing it from a page. The demo provider makes the list
 * once at the start, and the same bytes serve every measurement. The time of JSON.parse in Node is
 * the yardstick for the page as well, so Node has to be measured first.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium } from '@playwright/test';
import { startProvider } from '#local-services/provider/index.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { report } from './report.ts';
import { UnwatchedPage } from './unwatched_page.ts';
import { type GroupingTimes, measureGrouping } from './xtream_grouping.ts';

const FILMS = 100_000;
const films = `${FILMS.toLocaleString('en')} films`;

/**
 * Kept as bytes, because the grouping takes a Uint8Array and the server sends them unchanged.
 */
const list = Buffer.from(await filmsOfProvider());
const inNode = await measureGrouping(list);
const plain = inNode.plainMs;
reportGrouping('Node', inNode);

const { ms, longestTaskMs, inWorker } = await measureInPage();
reportGrouping('a worker of Chromium', inWorker);
report({
  what: `Fetching, grouping and storing ${films} from the page`,
  value: ms,
  unit: 'ms',
  yardstick: { what: 'JSON.parse alone', value: plain },
  goal: 'at most 1500 ms',
});
report({
  what: 'Longest task of the page meanwhile (0: none of 50 ms)',
  value: longestTaskMs,
  unit: 'ms',
  yardstick: { what: 'JSON.parse on the page', value: plain },
  goal: 'under 50 ms',
});

function reportGrouping(where: string, { plainMs, groupedMs }: GroupingTimes) {
  report({
    what: `Decoding and grouping ${films} (${(list.length / 2 ** 20).toFixed()} MB) in ${where}`,
    value: groupedMs,
    unit: 'ms',
    yardstick: { what: 'JSON.parse alone', value: plainMs },
    goal: 'at most 3 times that',
  });
}

/** Returns the demo provider's films, whose names are as untidy as real ones. */
async function filmsOfProvider() {
  // Asks for 190,000 entries so that enough of them are films; the slice below then cuts the
  // answer to 100,000.
  const provider = await startProvider({ entries: FILMS * 1.9, pictures: () => 'https://pictures.example' });
  const query = 'username=demo&password=demo&action=get_vod_streams';
  const rows: unknown[] = await (await fetch(`${provider.address}/player_api.php?${query}`)).json();
  await provider.close();
  return JSON.stringify(rows.slice(0, FILMS));
}

async function measureInPage() {
  await buildPage('bench/xtream_page');
  // The list is ready, so that the provider costs nothing.
  const server = createServer((_, answer) => answer.end(list)).listen(0, '127.0.0.1');
  // The port is chosen by the system, and address() knows it once the server listens.
  await once(server, 'listening');
  const host = await HostProcess.start();
  const browser = await chromium.launch({ executablePath });
  const page = await UnwatchedPage.open(browser, host, '/xtream_page/index.html', 'xtream');
  const measured = await page.evaluate(
    async (address) => {
      const { client, xtreamCredentials, measure, measureGroupingInWorker } = globalThis.xtream;
      client.setCredentials(xtreamCredentials(address, 'demo', 'demo'));
      const all: { ms: number; longestTaskMs: number }[] = [];
      // Five runs, from which the middle one is picked below.
      for (let time = 0; time < 5; time++) {
        const fetchFilms = () => client.fetchList('movie', { path: 'cache/films.json' });
        const { ms, longestTaskMs } = await measure(fetchFilms);
        all.push({ ms, longestTaskMs });
      }
      // Sorted by duration, index 2 is the median: of 700, 750, 800, 900 and 1000 ms it is 800.
      // The longest task reported is that of the same run, not a median of its own.
      return { ...all.sort((a, b) => a.ms - b.ms)[2]!, inWorker: await measureGroupingInWorker(address) };
    },
    `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
  );
  await browser.close();
  await host.dispose();
  server.close();
  return measured;
}
