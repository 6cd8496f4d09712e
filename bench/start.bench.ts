/*
 * Measures the time from `npm start` until a browser shows the first content, five times, in turn
 * with a bare local server. An unmeasured start comes first, so that the timed ones find a data
 * folder that has been used before. The begin is taken in Node and the end in the page, both as
 * milliseconds since 1970, which makes them comparable across processes.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { chromium } from '@playwright/test';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { report } from './report.ts';

const TIMES = 5;

/** Milliseconds since 1970 when the page that an address leads to showed something for the first time. */
async function openPage(address: string) {
  // A new browser for each call makes its launch part of both figures and carries no cache over.
  const browser = await chromium.launch({ executablePath });
  const page = await browser.newPage();
  await page.goto(address);
  // The condition holds only once the address has lost its query, so a paint before that redirect
  // does not count. Until then the result is false or null, and Playwright keeps asking.
  const paint = await page.waitForFunction(() => {
    const [first] = performance.getEntriesByName('first-contentful-paint');
    return location.search === '' && first ? performance.timeOrigin + first.startTime : null;
  });
  const shownAt = await paint.jsonValue();
  await browser.close();
  return shownAt!;
}

async function startApplication(data: string) {
  const begin = Date.now();
  const args = ['start', '--silent', '--', '--no-open', '--data', data];
  // `detached` makes npm the leader of its own process group, which the kill below needs to reach
  // its children too.
  const npm = spawn('npm', args, { stdio: ['ignore', 'pipe', 'inherit'], detached: true });
  const lines = createInterface(npm.stdout);
  const address = await new Promise<string>((resolve) => {
    lines.on('line', (line) => line.startsWith('http://') && resolve(line));
  });
  const taken = (await openPage(address)) - begin;
  // Listening starts before the signal is sent, so the exit cannot be missed. Waiting for it keeps
  // npm from overlapping with the next start on the same data folder.
  const ended = once(npm, 'exit');
  process.kill(-npm.pid!, 'SIGTERM');
  await ended;
  return taken;
}

async function startEmptyPage() {
  const server = createServer((_request, response) => response.end('Hello'));
  const begin = Date.now();
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const taken = (await openPage(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)) - begin;
  server.closeAllConnections();
  server.close();
  return taken;
}

/**
 * Sorts the given array itself, which does no harm as the order of the runs is not used again. Of
 * five values it takes the third.
 */
const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

const data = await mkdtemp(join(tmpdir(), 'korvello-bench-'));
await startApplication(data);
const [starts, empty]: number[][] = [[], []];
for (let time = 0; time < TIMES; time++) {
  starts!.push(await startApplication(data));
  empty!.push(await startEmptyPage());
}
await rm(data, { recursive: true });
report({
  what: 'From npm start to the first picture, browser included',
  value: middle(starts!),
  unit: 'ms',
  yardstick: { what: 'the browser with an empty page', value: middle(empty!) },
  goal: 'under 2000 ms',
});
