/*
 * Measures playback in the page at two sizes: how many frames it draws each second, and how long a
 * file takes from opening to its first picture. For each size a test film is made in the host's
 * documents, where the page opens it by its short path and libmpv alone by its full one. The page
 * keeps its player on `globalThis`, so that the separate `evaluate` calls share it. Frames are
 * counted in the worker that draws, so the counter has to be in place before the film opens.
 */
import { execFileSync } from 'node:child_process';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';
import * as libmpv from '#host/player/libmpv.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { answerHooks, waitForFrame } from './libmpv_alone.ts';
import { report } from './report.ts';

const FRAMES_PER_SECOND = 50;
const COUNTED_SECONDS = 8;
const OPENINGS = 15;
const SIZES = [
  [1280, 720],
  [1920, 1080],
] as const;

/**
 * Sorts the given array itself. Of 15 openings it takes index 7, the eighth.
 */
const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

function makeFilm(file: string, width: number, height: number) {
  const picture = `testsrc2=size=${width}x${height}:rate=${FRAMES_PER_SECOND}:duration=20`;
  const args = ['-v', 'error', '-f', 'lavfi', '-i', picture, '-f', 'lavfi', '-i', 'sine=duration=20'];
  // Blocks until the film is completely written, so it can be opened right after. A key frame
  // comes at least every 100 frames, which is 2 seconds.
  execFileSync('ffmpeg', [...args, '-preset', 'veryfast', '-pix_fmt', 'yuv420p', '-g', '100', file]);
}

/** How many frames the page draws in a second. */
async function countFrames(page: Page, address: string) {
  await page.evaluate((film) => globalThis.player.open({ address: film }), address);
  // Leaves out the start of playback. With the 8 seconds counted, this stays well within the
  // film's 20.
  await wait(2000);
  const count = () =>
    page
      .workers()
      .at(-1)!
      .evaluate(() => (globalThis as never as { drawn: number }).drawn);
  const [begin, before] = [performance.now(), await count()];
  await wait(COUNTED_SECONDS * 1000);
  // Uses the time that really passed, since asking the worker takes a while too. 400 frames in 8
  // seconds give 50.
  return ((await count()) - before) / ((performance.now() - begin) / 1000);
}

const openInPage = (page: Page, address: string) =>
  page.evaluate(async (film) => {
    await globalThis.player.stop();
    await new Promise((resolve) => setTimeout(resolve, 200));
    const begin = performance.now();
    // Set up before the film opens, so that a quick picture is not missed. A call while
    // `pictures[0]` is still empty does not end the wait.
    const picture = new Promise<void>((resolve) => {
      players.onPicture = () => players.pictures[0] && resolve();
    });
    void globalThis.player.open({ address: film });
    await picture;
    return performance.now() - begin;
  }, address);

/** The same film in the same size, drawn into memory and shown to nobody. */
async function openAlone(file: string, width: number, height: number) {
  const player = libmpv.createPlayer({ vo: 'libmpv', ao: 'null', idle: 'yes', hwdec: 'auto-copy-safe' });
  const renderer = libmpv.createRenderer(player);
  const frame = libmpv.renderParameters({
    size: [width, height],
    format: 'rgba',
    stride: BigInt(width * 4),
    pixels: Buffer.alloc(width * height * 4),
    waitForTime: [0],
  });
  const times: number[] = [];
  for (let time = 0; time < OPENINGS; time++) {
    // Stops and pauses as long as `openInPage` does, so both begin from the same state. The clock
    // starts only afterwards.
    libmpv.command(player, 0, ['stop']);
    await wait(200);
    answerHooks(player);
    libmpv.hasNewFrame(renderer);
    const begin = performance.now();
    libmpv.command(player, 0, ['loadfile', file]);
    // Also answers the hooks that libmpv waits for, without which the file would not start to
    // play.
    await waitForFrame(player, renderer);
    // Inside the measured time, since the picture in the page has been drawn as well when its
    // clock stops.
    await libmpv.render(renderer, frame);
    times.push(performance.now() - begin);
  }
  // The renderer belongs to the player and has to go first.
  await libmpv.freeRenderer(renderer);
  await libmpv.freePlayer(player);
  return middle(times);
}

const host = await HostProcess.start();
await buildPage('e2e/support/player_page');
const browser = await chromium.launch({ executablePath });
for (const [width, height] of SIZES) {
  const name = `${height}p50.mkv`;
  const file = join(host.data, 'documents', name);
  makeFilm(file, width, height);
  const page = await browser.newPage({ viewport: { width, height } });
  await page.goto(host.address);
  await page.goto(`${host.origin}/player_page/index.html`);
  await page.waitForFunction(() => 'players' in globalThis);
  await page.evaluate(
    async (size) => {
      globalThis.player = players.createPlayer();
      players.show([{ player: globalThis.player, ...size }]);
    },
    { width, height },
  );
  await wait(500);
  // The last worker is taken to be the one that draws, here and in `countFrames`. The pause above
  // gives it time to start.
  await page
    .workers()
    .at(-1)!
    .evaluate(() => {
      const counter = Object.assign(globalThis, { drawn: 0 });
      const { prototype } = OffscreenCanvasRenderingContext2D;
      const draw = prototype.putImageData;
      // A `function` and not an arrow, because `this` has to be the context that is drawn on. The
      // original still runs, so the picture appears as before.
      prototype.putImageData = function (...given: unknown[]) {
        counter.drawn++;
        return draw.apply(this, given as Parameters<typeof draw>);
      };
    });
  report({
    what: `Frames shown each second at ${height}p`,
    value: await countFrames(page, `documents/${name}`),
    unit: 'frames',
    yardstick: { what: 'the film', value: FRAMES_PER_SECOND },
    goal: 'all of them',
  });
  const inPage: number[] = [];
  // Opens one after the other, because all share one player and `onPicture` holds a single
  // callback.
  for (let time = 0; time < OPENINGS; time++) inPage.push(await openInPage(page, `documents/${name}`));
  report({
    what: `Picture after opening a file, ${height}p`,
    value: middle(inPage),
    unit: 'ms',
    yardstick: { what: 'libmpv alone', value: await openAlone(file, width, height) },
    goal: 'at most 60 ms more',
  });
  await page.close();
}
await browser.close();
await host.dispose();
process.exit();
