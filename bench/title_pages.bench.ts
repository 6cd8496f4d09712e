/*
 * Measures two waits on one signed-in page: from opening a film to its name and poster while
 * servers answer late, and from the Watch button to the first picture. The first uses a different
 * film each time, nine in all, and the tenth serves the second part. There each round also opens
 * the same address in libmpv alone. The delays are lifted between the parts, since they would
 * otherwise count as starting time.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { signInToWatch } from '../e2e/player/film_page.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { SIZE, startAlone } from './libmpv_alone.ts';
import { report } from './report.ts';

const TIMES = 9;

const middle = (numbers: number[]) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

const host = await HostProcess.start();
await buildPage('e2e/support/watch_page');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: SIZE, baseURL: host.origin });
await page.goto(host.address);
await signInToWatch(page, host, 'bench');
await page.evaluate(() => watch.services.films.loadItems({ force: true }));

/**
 * Returns the milliseconds until a frame with the film's name and poster has been drawn,
 * and those of an idle frame.
 */
const openFilm = (index: number) =>
  page.evaluate(async (at) => {
    // The index counts only films with both a poster and a TMDB id, so the catalogue needs at
    // least ten of them: 0 to 8 for the openings and 9 for the playback.
    const { films, images, shownTitles, titleLinks, catalogueMatcher } = watch.services;
    const { id, tmdbId, name, posterUrl } = films.items.filter((film) => film.posterUrl && film.tmdbId)[at]!;
    const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    // The tapped card has shown the name already, and the poster in its own size.
    await shownTitles.load({ kind: 'movie', tmdbId, title: name, listedName: name });
    await images.preload(posterUrl!, { width: 120, height: 180, fit: 'cover' });
    // The idle frame gives the yardstick and also lets each opening begin right after a frame, at
    // a similar point of the cycle.
    const idleFrom = performance.now();
    await frame();
    const begin = performance.now();
    // The promise is not awaited, because the loop below decides by the document itself when the
    // header is there. It checks once a frame, so the figure is never less than one frame's wait.
    void titleLinks.open('title', { kind: 'movie', item: catalogueMatcher.itemOf(id), title: name });
    do await frame();
    while (!document.querySelector('header:has(h1) img'));
    return { ms: performance.now() - begin, idleMs: begin - idleFrom };
  }, index);
async function closeFilm() {
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  // The old heading must be gone first, or the next opening would find this film's header and end
  // at once.
  await page.locator('h1').waitFor({ state: 'detached' });
  await wait(600); // two clicks in a row at one place count as one
}
const weather = (method: string, body?: object) =>
  fetch(`${host.services}/weather`, { method, ...(body && { body: JSON.stringify(body) }) });

// With answers from these places three seconds late, the goal of 100 ms can only be met with what
// the page already holds.
for (const place of ['action=get_vod_info', '/player/', '/explorer/', '/3/'])
  await weather('POST', { place, lateMs: 3000 });
const openings = [];
for (let time = 0; time < TIMES; time++) {
  openings.push(await openFilm(time));
  await closeFilm();
}
await weather('DELETE');
report({
  what: "A film's name and poster after the tap, with slow servers",
  value: middle(openings.map(({ ms }) => ms)),
  unit: 'ms',
  goal: 'within 100 ms',
  yardstick: { what: 'an idle frame', value: middle(openings.map(({ idleMs }) => idleMs)) },
});

/**
 * One player serves all rounds, so its creation is not part of the yardstick.
 */
const alone = startAlone({ isLive: false });
const ours: number[] = [];
const theirs: number[] = [];
await openFilm(TIMES);
const watchNow = page.getByRole('button', { name: 'Watch', exact: true });
// In turn, so that other work on this machine slows both alike.
for (let time = 0; time < TIMES; time++) {
  await watchNow.waitFor();
  await wait(1500); // the page resolves the address in the meantime
  const { ms, address } = await watchNow.evaluate(async (button: HTMLElement) => {
    const begin = performance.now();
    await new Promise<void>((resolve) => {
      // The callback is set before the click, so that even a very quick picture is noticed.
      watch.onPicture = resolve;
      button.click();
    });
    // The address that the page has just played goes to libmpv, so both open the same stream.
    return { ms: performance.now() - begin, address: watch.page.address };
  });
  ours.push(ms);
  await page.evaluate(() => watch.page.exitPlayer());
  // Gives the application's player time to end before libmpv is timed.
  await wait(1000);
  const begin = performance.now();
  await alone.open(address);
  theirs.push(performance.now() - begin);
  // Without this the stream would play on and take part in the next round's load.
  alone.stop();
}
report({
  what: 'Picture after Watch now',
  value: middle(ours),
  unit: 'ms',
  goal: 'at most 80 ms more',
  yardstick: { what: 'libmpv alone', value: middle(theirs) },
});
await alone.close();
await browser.close();
await host.dispose();
process.exit();
