/*
 * Measures the home page on a phone-sized screen: its longest task while scrolled, its main thread
 * while idle, and how soon the stored feed appears after a reload. One page serves all three, so
 * the order matters. The scroll leaves it below the hero, where the idle share is read, and the
 * backend is silenced only after that, just before the reload. Each result is reported next to a
 * yardstick taken from the same page.
 */
import { chromium, type Page } from '@playwright/test';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { longestTaskOf } from './longest_task.ts';
import { report } from './report.ts';

const IDLE_MS = 10_000;
const categories = ['toplevel', 'disabled-by-default-devtools.timeline'];

const host = await HostProcess.start();
const { call, demoAddress } = await signInHost(host, 'ada@example.org');
await addTestPlaylist(call, demoPlaylist(demoAddress));
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
await page.goto(host.address);
await page.getByRole('region', { name: 'Collections' }).waitFor({ state: 'attached', timeout: 60_000 });
// Waits for the background work that follows the first load.
await page.waitForTimeout(15_000);

// The yardstick comes first, while nothing has moved yet, and uses the same categories as the
// trace of the scroll.
await browser.startTracing(page, { categories });
await page.waitForTimeout(2000);
const idleTask = longestTaskOf(await browser.stopTracing());
await browser.startTracing(page, { categories });
// Wheel events go to whatever is under the pointer, so it has to be over the page.
await page.mouse.move(195, 500);
// 50 steps of 80 pixels make 4000, and their pauses add up to 2 seconds, the length of the idle
// trace.
for (let step = 0; step < 50; step++) {
  await page.mouse.wheel(0, 80);
  await page.waitForTimeout(40);
}
report({
  what: 'Longest task while the home is scrolled to its end',
  value: longestTaskOf(await browser.stopTracing()),
  unit: 'ms',
  yardstick: { what: 'the idle page', value: idleTask },
  goal: 'none over 50 ms',
});

/** The share of one core that the page's main thread uses. */
async function idleShare(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const seconds = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ThreadTime')!.value;
  await page.waitForTimeout(3000);
  const before = await seconds();
  await page.waitForTimeout(IDLE_MS);
  // `ThreadTime` is a running total in seconds. With 0.25 s used in 10,000 ms, this gives 0.25 *
  // 100,000 / 10,000 = 2.5 %.
  return (((await seconds()) - before) * 100_000) / IDLE_MS;
}
/**
 * Has to be read before the click below, which leaves the home for the channel list.
 */
const belowHero = await idleShare(page);
await page.getByRole('button', { name: 'TV', exact: true }).click();
report({
  what: 'Main thread of the idle home, below the hero',
  value: belowHero,
  unit: '% of a core',
  yardstick: { what: 'the idle channel list', value: await idleShare(page) },
  goal: 'under 3 %',
});

await fetch(`${host.services}/weather`, {
  method: 'POST',
  body: JSON.stringify({ place: '/api/', silent: true }),
});
// Runs in the new document before its own scripts, so the observer sees the first elements arrive.
// It takes effect with the reload below.
await page.addInitScript(() => {
  const mark = (name: string, selector: string) =>
    performance.getEntriesByName(name).length === 0 &&
    document.querySelector(selector) &&
    performance.mark(name);
  new MutationObserver(() => {
    mark('shell', '[data-tab]');
    mark('feed', '[aria-label="Collections"]');
  }).observe(document, { childList: true, subtree: true });
});
await page.reload();
await page.getByRole('region', { name: 'Collections' }).waitFor({ state: 'attached', timeout: 60_000 });
/**
 * Start times count from the beginning of the navigation, so they are already the milliseconds
 * since opening. Each name is marked once, at its first appearance.
 */
const [shell, feed] = await page.evaluate(() =>
  ['shell', 'feed'].map((name) => performance.getEntriesByName(name)[0]!.startTime),
);
report({
  what: 'From opening the page to the stored feed, with the backend silent',
  value: feed!,
  unit: 'ms',
  yardstick: { what: 'the end of the splash', value: shell! },
  goal: 'no later than the yardstick',
});
await browser.close();
await host.dispose();
process.exit();
