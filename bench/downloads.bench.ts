/*
 * Measures the host's downloads for speed, memory and their effect on playback. A local server
 * produces bodies of any size, which are fetched once through the application's transfers and once
 * by curl as the yardstick. The small download has to run first, because its memory peak is the
 * baseline for the large one. At the end a film plays in the page while another download runs, and
 * the dropped frames are counted.
 */
import { execFile, execFileSync } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { chromium } from '@playwright/test';
import type { MediaPlayer } from '#platform/platform.ts';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { report, timed } from './report.ts';

const MEGABYTE = Buffer.alloc(2 ** 20);

// "/500" serves 500 MB.
const server = createServer((request, response) => {
  const megabytes = Number(request.url!.slice(1));
  response.writeHead(200, { 'content-length': megabytes * MEGABYTE.length });
  // The array repeats one buffer, so even a body of 2000 MB needs only a single megabyte of
  // content in memory. The pipeline sends as fast as the client reads.
  pipeline(Array(megabytes).fill(MEGABYTE), response).catch(() => {}); // the client has hung up
}).listen(0, '127.0.0.1');
await once(server, 'listening');
const addressOf = (megabytes: number) =>
  `http://127.0.0.1:${(server.address() as AddressInfo).port}/${megabytes}`;

const host = await HostProcess.start();
await buildPage('e2e/support/app_page');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage();
await page.goto(host.address);
await page.goto(`${host.origin}/app_page/index.html`);
await page.waitForFunction(() => 'application' in globalThis);
// The application stops transfers that it has not begun itself.
await page.evaluate(async () => {
  const { downloads } = application.services;
  await downloads.init();
  downloads.dispose();
});

/** Returns megabytes per second. The file is deleted outside the measured time. */
async function measure(megabytes: number, file: string, work: () => Promise<unknown>) {
  // Runs the work once. 500 MB in 2000 ms give 500 * 1000 / 2000 = 250 MB per second.
  const ms = await timed(1, work);
  // Throws if the file is missing, so a transfer that left nothing on the disk cannot yield a
  // speed. It also clears the name for the next download.
  rmSync(file);
  return (megabytes * 1000) / ms;
}
const download = (megabytes: number) =>
  measure(megabytes, join(host.data, 'support/downloads/a.mp4'), () =>
    page.evaluate(async (address) => {
      const { transfers } = application.services.platform;
      await new Promise<void>((resolve, reject) => {
        // Reports with neither the completed status nor an error are ignored, so progress does not
        // settle the promise. The listener is set before the start, so that an early report is not
        // missed.
        transfers.onReport(({ status, error }) =>
          status === 'completed' ? resolve() : error && reject(error),
        );
        const request = { id: 'a', address, userAgent: 'bench', fileName: 'a.mp4' };
        void transfers.start({ ...request, mostBytes: Number.POSITIVE_INFINITY });
      });
    }, addressOf(megabytes)),
  );
const curlFile = join(host.data, 'curl');
const run = promisify(execFile);
const curl = (megabytes: number) =>
  measure(megabytes, curlFile, async () => {
    await run('curl', ['-so', curlFile, addressOf(megabytes)]);
    // A finished download is on the disk, too.
    await run('sync', ['-d', curlFile]);
  });
/**
 * Reads the highest resident memory of the host process from Linux's proc files. The kernel gives
 * it in kB, so 204800 becomes 200. The value covers the whole life of the process and does not
 * fall when memory is freed.
 */
const peakMegabytes = () =>
  Number(/VmHWM:\s+(\d+)/.exec(readFileSync(`/proc/${host.process.pid}/status`, 'utf8'))![1]) / 1024;

// Its speed is not used; the run only raises the memory peak to the level of a small download.
await download(500);
const peakAfterSmall = peakMegabytes();
report({
  what: 'Downloading 2 GB on loopback',
  value: await download(2000),
  unit: 'MB/s',
  yardstick: { what: 'curl and sync', value: await curl(2000) },
  goal: 'at least 85 %',
});
report({
  what: "The host's peak memory after 2 GB",
  value: peakMegabytes(),
  unit: 'MB',
  yardstick: { what: 'after 500 MB', value: peakAfterSmall },
  goal: 'about the same',
});

const picture = 'testsrc2=size=1280x720:rate=50:duration=40';
// Creates 40 s of moving test picture at 50 frames per second, 2000 frames in all. The call blocks
// until the film is complete, so the player never opens half a file.
execFileSync('ffmpeg', [
  '-v',
  'error',
  '-f',
  'lavfi',
  '-i',
  picture,
  '-preset',
  'ultrafast',
  join(host.data, 'documents/film.mkv'),
]);
/**
 * The player lives in the page and cannot be copied out, so a handle to it is kept for the later
 * calls.
 */
const player = await page.evaluateHandle(async () => {
  const created = application.services.platform.createPlayer(() => {});
  await created.resize({ width: 1280, height: 720, fit: 'contain' });
  await created.open({ address: 'documents/film.mkv' });
  return created;
});
/**
 * The player's counter keeps growing, so the difference is taken: 3 before and 5 after mean 2
 * frames dropped during the work.
 */
async function framesDroppedDuring(work: () => Promise<unknown>) {
  const count = async () => Number(await player.evaluate((own: MediaPlayer) => own.get('frame-drop-count')));
  const before = await count();
  await work();
  return (await count()) - before;
}
// Gives playback time to get going, so that drops at its start are not blamed on the download.
await wait(2000);
report({
  what: 'Frames that libmpv drops during a download',
  value: await framesDroppedDuring(() => download(2000)),
  unit: 'frames',
  yardstick: { what: 'in 5 s without one', value: await framesDroppedDuring(() => wait(5000)) },
  goal: 'none',
});

await browser.close();
await host.dispose();
// The download server is still listening, so the process has to be ended explicitly.
process.exit();
