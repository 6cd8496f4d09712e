/*
 * Measures search over 230,000 names on a phone-sized page: first the longest task after two
 * letters have been entered, then the time that each further letter takes. A local server answers
 * as the provider, the host gets it as a playlist, and the page loads the catalogue from there.
 * Tracing begins only after the series have been recorded and the shell has settled, so that
 * loading does not count. The single keys follow once all three result regions are visible.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium } from '@playwright/test';
import { addTestPlaylist } from '#local-services/testing.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { longestTaskOf } from './longest_task.ts';
import { report } from './report.ts';

/**
 * The sum, 230,000, is also written out in the text of the first report, so a change here needs
 * one there.
 */
const [FILMS, SERIES, CHANNELS] = [150_000, 30_000, 50_000];
/**
 * The first two letters are filled in at once and the other 20 are timed one by one. The complete
 * query fits the numbers 123400 to 123499, which is 100 names in each of the three lists.
 */
const QUERY = 'journey to island 1234';
/** Time for the shell to warm up its hidden tabs. */
const SETTLE_MS = 20_000;
const TRACE = { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] };

/**
 * Sorts a copy, so the caller's order stays. For the 20 keys it takes index 10, the upper of the
 * two middle values.
 */
const middle = (numbers: number[]) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;
// Every name matches the first keys, which is the worst case for the ranking.
const listOf = (length: number, idKey: string) =>
  JSON.stringify(
    Array.from({ length }, (_, i) => ({
      [idKey]: i + 1,
      name: `Journey to Ísland ${100_000 + i}`,
      category_id: '1',
    })),
  );
/**
 * The lists become text once, before the server listens, so that no request pays for turning
 * 150,000 entries into JSON.
 */
const responses: Record<string, string> = {
  get_vod_streams: listOf(FILMS, 'stream_id'),
  get_series: listOf(SERIES, 'series_id'),
  get_live_streams: listOf(CHANNELS, 'stream_id'),
};
const server = createServer((request, response) => {
  // The request carries only a path, which `URL` cannot parse without a base; the host name in it
  // is never contacted.
  const action = new URL(request.url!, 'http://provider').searchParams.get('action');
  // The one category has id 1, the same as in each listed entry. A request without an action gets
  // the account status, and an unknown action an empty list.
  if (action?.endsWith('categories')) response.end('[{"category_id":"1","category_name":"All"}]');
  else response.end(action ? (responses[action] ?? '[]') : '{"user_info":{"auth":1,"status":"Active"}}');
});
await once(server.listen(0, '127.0.0.1'), 'listening');
const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

const host = await HostProcess.start();
process.on('exit', () => host.process.kill());
const { call } = await signInHost(host, 'ada@example.org');
await addTestPlaylist(call, { name: 'Large', type: 'XTREAM', url, username: 'a', password: 'b' });
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
page.setDefaultTimeout(180_000);
await page.goto(host.address);
await page.waitForURL(`${host.origin}/`);
await page.waitForFunction(() => performance.getEntriesByName('catalogue.series').length > 0);
await page.waitForTimeout(SETTLE_MS);

/**
 * The names are built and lowercased before the clock starts, so only the pass over 230,000
 * strings is timed. It runs in the page, and thus in the same engine as the search.
 */
const filterAlone = await page.evaluate(
  (length) => {
    const names = Array.from({ length }, (_, i) => `Journey to island ${100_000 + i}`.toLowerCase());
    const begin = performance.now();
    names.filter((name) => name.includes('island 1234'));
    return performance.now() - begin;
  },
  FILMS + SERIES + CHANNELS,
);
const yardstick = { what: 'one filter over the folded names', value: filterAlone };

await page.getByRole('button', { name: 'Search', exact: true }).click();
const field = page.getByRole('textbox', { name: 'Search' });
await field.waitFor();
await browser.startTracing(page, TRACE);
await field.fill('jo');
for (const name of ['Films', 'Series', 'Live TV']) await page.getByRole('region', { name }).waitFor();
const value = longestTaskOf(await browser.stopTracing());
report({ what: 'Longest task while 230,000 names are indexed', value, unit: 'ms', yardstick });

/**
 * The clock runs inside the page, so the round trips between Playwright and the browser are not
 * part of the figures.
 */
const keys = await field.evaluate(async (input: HTMLInputElement, query) => {
  const taken = [];
  for (const letter of query.slice(2)) {
    // The pause lies outside the timed part and gives the work of the previous key time to finish.
    await new Promise((resolve) => setTimeout(resolve, 150));
    const begin = performance.now();
    input.setRangeText(letter, input.value.length, input.value.length, 'end');
    // A change of the value from a script fires no `input` event, so the page would not notice the
    // letter without this one.
    input.dispatchEvent(new Event('input', { bubbles: true }));
    // The frame callback runs before the browser paints, and the timeout set in it runs
    // afterwards, so layout and painting usually count too.
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    taken.push(performance.now() - begin);
  }
  return taken;
}, QUERY);
const goal = 'within 50 ms';
report({ what: 'Hits on screen after a key', value: middle(keys), unit: 'ms', goal, yardstick });
report({
  what: 'Hits on screen after the slowest key',
  value: Math.max(...keys),
  unit: 'ms',
  goal,
  yardstick,
});
await browser.close();
await host.dispose();
process.exit();
