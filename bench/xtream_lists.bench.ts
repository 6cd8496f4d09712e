import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium } from '@playwright/test';
import { buildPage } from '../e2e/build_page.ts';
import { HostProcess } from '../e2e/host_process.ts';
import { startProvider } from '../local-services/provider/index.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { elementsOf } from '../src/core/json_elements.ts';
import { RowGrouping } from '../src/sources/catalogue/group_rows.ts';
import { report, timed } from './report.ts';
import { UnwatchedPage } from './unwatched_page.ts';

const FILMS = 100_000;
const TIMES = 7;
const films = `${FILMS.toLocaleString('en')} films`;

const text = await filmsOfProvider();
const plain = await timed(TIMES, () => JSON.parse(text));
report({
  what: `Decoding and grouping ${films} (${(text.length / 2 ** 20).toFixed()} MB)`,
  value: await timed(TIMES, groupFilms),
  unit: 'ms',
  yardstick: { what: 'JSON.parse alone', value: plain },
  goal: 'at most 3 times that',
});

const { ms, longestTaskMs } = await measureInPage();
report({
  what: `Fetching, grouping and storing ${films} from the page`,
  value: ms,
  unit: 'ms',
  yardstick: { what: 'JSON.parse alone', value: plain },
});
report({
  what: 'Longest task of the page meanwhile (0: none of 50 ms)',
  value: longestTaskMs,
  unit: 'ms',
  yardstick: { what: 'JSON.parse on the page', value: plain },
  goal: 'under 50 ms',
});

/** As the worker does it. */
function groupFilms() {
  const grouping = new RowGrouping('movies');
  for (const rows of elementsOf(text)) grouping.add(rows);
  return grouping.items();
}

/** As untidy as real ones. */
async function filmsOfProvider() {
  const provider = await startProvider({ entries: FILMS * 1.9, pictures: () => 'https://pictures.example' });
  const query = 'username=demo&password=demo&action=get_vod_streams';
  const rows: unknown[] = await (await fetch(`${provider.address}/player_api.php?${query}`)).json();
  await provider.close();
  return JSON.stringify(rows.slice(0, FILMS));
}

async function measureInPage() {
  await buildPage('bench/xtream_page');
  // The list is ready, so that the provider costs nothing.
  const body = Buffer.from(text);
  const server = createServer((_, answer) => answer.end(body)).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const host = await HostProcess.start();
  const browser = await chromium.launch({ executablePath });
  const page = await UnwatchedPage.open(browser, host, '/xtream_page/index.html', 'xtream');
  const measured = await page.evaluate(
    async (address) => {
      const { client, xtreamCredentials, measure } = globalThis.xtream;
      client.setCredentials(xtreamCredentials(address, 'demo', 'demo'));
      const all: { ms: number; longestTaskMs: number }[] = [];
      for (let time = 0; time < 5; time++) {
        const fetchFilms = () => client.fetchList('movies', { path: 'cache/films.json' });
        const { ms, longestTaskMs } = await measure(fetchFilms);
        all.push({ ms, longestTaskMs });
      }
      return all.sort((a, b) => a.ms - b.ms)[2]!;
    },
    `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
  );
  await browser.close();
  await host.dispose();
  server.close();
  return measured;
}
