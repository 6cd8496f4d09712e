/*
 * Compares the application's own list files with plain JSON for the same films, both in duration
 * and in the longest task that blocks the page. Everything is timed inside a small built page that
 * offers the tools as a global, so only the medians travel back to this process. The host is
 * disposed before the reports are printed.
 */
import { chromium } from '@playwright/test';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { report } from './report.ts';

const FILMS = 150_000;

await buildPage('e2e/support/lists_page');
const host = await HostProcess.start();
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage();
// Shares its cookies with the page, so this request has to come before the navigation.
await page.context().request.get(host.address);
await page.goto(`${host.origin}/lists_page/index.html`);
await page.waitForFunction(() => 'tools' in globalThis);

/**
 * The films are created in the page as well; only their number is sent, so no transfer of large
 * data disturbs the runs.
 */
const { written, plainWritten, read, plainRead } = await page.evaluate(async (count) => {
  const { lists, createFilms, measure, platform } = globalThis.tools;
  const key = 'cache_player_vod_movies_bench';
  const films = createFilms(count);
  /** Returns the medians of several runs, so that one outlier does not count. */
  const middle = async (run: () => Promise<unknown>) => {
    const all: { ms: number; longestTaskMs: number }[] = [];
    for (let time = 0; time < 5; time++) all.push(await measure(run));
    // Index 2 is the middle of five sorted runs: 5, 6, 7, 9 and 30 ms give 7. Duration and longest
    // task are sorted apart and may stem from different runs.
    const middleOf = (name: 'ms' | 'longestTaskMs') => all.map((one) => one[name]).sort((a, b) => a - b)[2]!;
    return { ms: middleOf('ms'), longestTaskMs: middleOf('longestTaskMs') };
  };
  const plain = 'cache/plain.json';
  // The properties are evaluated from top to bottom, each awaited before the next. Both writes
  // therefore finish before the reads that need their files, and no two measurements overlap.
  return {
    written: await middle(() => lists.writeList(key, films)),
    plainWritten: await middle(() =>
      platform.files.write(plain, new TextEncoder().encode(JSON.stringify(films))),
    ),
    read: await middle(() => lists.readCatalogueDiskCache(key, 'movie', Number.POSITIVE_INFINITY)),
    plainRead: await middle(async () =>
      JSON.parse(new TextDecoder().decode(await platform.files.read(plain))),
    ),
  };
}, FILMS);
await browser.close();
await host.dispose();

for (const [what, ours, plain] of [
  ['Writing', written, plainWritten],
  ['Reading', read, plainRead],
] as const) {
  const of = `${what} ${FILMS.toLocaleString('en')} films`;
  report({
    what: of,
    value: ours.ms,
    unit: 'ms',
    yardstick: { what: 'plain JSON in the page', value: plain.ms },
  });
  report({
    what: `${of}, longest task of the page`,
    value: ours.longestTaskMs,
    unit: 'ms',
    yardstick: { what: 'plain JSON in the page', value: plain.longestTaskMs },
    goal: 'under 50 ms',
  });
}
