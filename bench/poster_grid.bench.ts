/*
 * Times how fast arrow keys move the focus and how smoothly the page scrolls in a gallery of
 * posters, each beside the same measurement on a bare page. The picture server starts before the
 * host, because the host receives its address, port included, as a setting. Both bare pages are
 * measured first in the same browser page, which then navigates to the host. The keys run before
 * the scrolling, once the first film's picture is visible.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium } from '@playwright/test';
import sharp from 'sharp';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { pressKeys, scroll } from './frames.ts';
import { report } from './report.ts';

const COLOURS = ['#8a2f4b', '#2f5d8a', '#3d7a4f', '#8a6a2f', '#5b3d8a', '#2f8a84'];

/** A provider's posters: the embedded ones are drawn when asked for, which would take cores from the page. */
async function servePosters() {
  const posters = await Promise.all(
    COLOURS.map((background) =>
      sharp({
        create: {
          width: 600,
          height: 900,
          channels: 3,
          background,
          noise: { type: 'gaussian', mean: 120, sigma: 30 },
        },
      })
        .jpeg()
        .toBuffer(),
    ),
  );
  // The digits right before `p.jpg` choose one of the six buffers: `1234p.jpg` gives 1234 % 6 = 4,
  // the fifth. A path without such digits gets the first.
  const server = createServer(({ url = '' }, response) => {
    response.end(posters[Number(/\d+(?=p\.jpg)/.exec(url)?.[0] ?? 0) % posters.length]);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return server;
}

const server = await servePosters();
const images = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
const host = await HostProcess.start({
  args: ['--environment', 'development', '--tv'],
  settings: { KORVELLO_TMDB_IMAGES_URL: images },
});
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: { width: 1280, height: 720 } });

await page.setContent(
  `<div id="list" style="height:100vh;overflow:auto"><div style="height:3000000px"></div></div>`,
);
const empty = await scroll(page, '#list');
await page.setContent('<button>One</button><button>Two</button>');
// With nothing focused, the active element is the body, which has no next sibling, so the first
// press focuses the first button. After the last button the focus wraps in the same way, so each
// press moves it.
await page.evaluate(() => {
  addEventListener('keydown', () =>
    ((document.activeElement?.nextElementSibling as HTMLElement) ?? document.querySelector('button')).focus(),
  );
});
const emptyKey = await pressKeys(page, ['ArrowRight']);

await page.goto(host.address);
await page.waitForURL(`${host.origin}/`);
await page.goto(`${host.origin}/?page=gallery&folder=lists&example=Posters`);
await page.locator('[aria-label="Film 1"] img').waitFor();
const key = await pressKeys(page, ['ArrowDown', 'ArrowRight', 'ArrowDown', 'ArrowLeft']);
const grid = await scroll(page, 'div:has(> h1)');

report({
  what: 'An arrow key moves the focus among 30,000 posters',
  value: key,
  unit: 'ms',
  yardstick: { what: 'between two plain buttons', value: emptyKey },
  goal: 'within a frame, 16 ms',
});
report({
  what: 'Frames a second while they scroll',
  value: grid.framesPerSecond,
  unit: 'frames',
  yardstick: { what: 'an empty list', value: empty.framesPerSecond },
  goal: 'above 55',
});
report({
  what: 'Longest task meanwhile (0: none over 50 ms)',
  value: grid.longest,
  unit: 'ms',
  yardstick: { what: 'an empty list', value: empty.longest },
  goal: 'none over 50 ms',
});
await browser.close();
await host.dispose();
// This only stops new connections and is not awaited, so `process.exit` ends the run whatever is
// still open.
server.close();
process.exit();
