/*
 * Measures how long a gzipped XMLTV guide of 430,000 programmes takes to read and how far the heap
 * grows meanwhile. The guide is generated and compressed in memory, served locally and read
 * through `downloadXmltv` with a filter. Inflating the same bytes without parsing them gives the
 * yardstick for the time.
 */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { createGunzip, createGzip } from 'node:zlib';
import { createTestPlatform } from '#host/testing/platform.ts';
import { downloadXmltv } from '../src/features/live/device_guide/device_guide_jobs.ts';
import { report, timed } from './report.ts';

const PROGRAMMES = 430_000;
const MEGABYTE = 1e6;

/**
 * Each block of 100 programmes shares one channel, from `c0` to `c429900`, which makes 4,300
 * channels. The random descriptions compress badly and so keep the gzipped file large.
 */
function* guide() {
  yield '<?xml version="1.0"?><tv>';
  for (let at = 0; at < PROGRAMMES; at += 100)
    yield Array.from(
      { length: 100 },
      () =>
        `<programme start="20300101100000 +0000" stop="20300101110000 +0000" channel="c${at}"><title>News</title><desc>${randomBytes(84).toString('base64')}</desc></programme>\n`,
    ).join('');
}
const file = await buffer(Readable.from(guide()).pipe(createGzip()));
const server = createServer((_, response) => response.end(file)).listen(0, '127.0.0.1');
await once(server, 'listening');
const platform = await createTestPlatform();

// One wanted channel never appears, so the whole file is read.
const filter = { wanted: new Set(['c0', 'absent']), fromSec: 0, toSec: 2e9 };
const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/xmltv.php`;
/**
 * Taken after the file has been built. Its bytes lie in a buffer outside the V8 heap, so they are
 * not in this figure.
 */
const heapBefore = process.memoryUsage().heapUsed;
let heapPeak = heapBefore;
/**
 * The heap is sampled whenever the download yields something, and garbage that is not yet
 * collected counts too.
 */
const readMs = await timed(1, async () => {
  for await (const _ of downloadXmltv(
    { address, filter, byteCap: 50 * 2 ** 20 },
    { ...platform, signal: new AbortController().signal },
  ))
    heapPeak = Math.max(heapPeak, process.memoryUsage().heapUsed);
});
/**
 * `resume` discards the output but keeps it flowing; without a reader the stream would never reach
 * its end.
 */
const inflateMs = await timed(1, () => once(Readable.from([file]).pipe(createGunzip()).resume(), 'end'));

const what = `XMLTV file of ${Math.round(file.length / MEGABYTE)} MB gzipped`;
report({
  what: `${what}, read`,
  value: readMs,
  unit: 'ms',
  yardstick: { what: 'inflating it', value: inflateMs },
});
report({
  what: `${what}, heap growth`,
  value: (heapPeak - heapBefore) / MEGABYTE,
  unit: 'MB',
  yardstick: { what: 'the file', value: file.length / MEGABYTE },
  goal: 'independent of its size',
});
server.close();
await platform.dispose();
