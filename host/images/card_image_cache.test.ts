import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { CardImageCache } from './card_image_cache.ts';

const DAY_MS = 86_400_000;
const BOX = { width: 200, height: 300, fit: 'cover' } as const;

let folder: string;
let now: number;
let asked: string[];
let answer: (address: string) => Promise<Uint8Array>;
let shrink: (file: Uint8Array, box: { width: number }) => Promise<Uint8Array>;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'korvello-test-'));
  now = Date.now();
  asked = [];
  answer = async (address) => Buffer.from(address);
  shrink = async (file, { width }) => Buffer.concat([file, Buffer.from(`, ${width}`)]);
});
afterEach(() => rm(folder, { recursive: true }));

const open = (mostFiles?: number) =>
  new CardImageCache({
    folder,
    download(address) {
      asked.push(address);
      return answer(address);
    },
    shrink: (file, box) => shrink(file, box),
    now: () => now,
    ...(mostFiles && { mostFiles }),
  });

it('loads a picture once for all who show it, in every size, and after a restart', async () => {
  const cache = open();
  const sizes = [BOX, BOX, { ...BOX, width: 100 }];
  const [one, same, small] = await Promise.all(sizes.map((box) => cache.prepare('http://a/1', box)));
  expect(same).toBe(one);
  expect(await readFile(join(folder, small!), 'utf8')).toBe('http://a/1, 100');
  expect(await cache.prepare('http://a/1', { ...BOX, width: 50 })).not.toBeNull();
  expect(await open().prepare('http://a/1', BOX)).toBe(one);
  expect(asked).toEqual(['http://a/1']);
  await cache.prepare('http://a/1', { ...BOX, width: 900 });
  expect(asked).toHaveLength(2); // none was large enough

  await rm(join(folder, one!)); // by somebody who cleans up
  expect(await cache.prepare('http://a/1', BOX)).toBe(one);
  expect(await readdir(folder)).toContain(one);
});

it('keeps what was used last, for 30 days and up to a number of files', async () => {
  const cache = open(3);
  const prepare = (name: string) => cache.prepare(`http://a/${name}`, BOX);
  const [first, second, third] = [await prepare('1'), await prepare('2'), await prepare('3')];
  now += DAY_MS;
  await prepare('1');
  const fourth = await prepare('4');
  expect((await readdir(folder)).sort()).toEqual([first, third, fourth].sort());
  expect(second).not.toBeNull();

  now += 29.5 * DAY_MS; // the third was used 30.5 days ago
  const fifth = await prepare('5');
  expect((await readdir(folder)).sort()).toEqual([first, fourth, fifth].sort());
});

it('tries a dead address once, and again when it may be back', async () => {
  answer = async (address) => {
    throw new Failure(address.includes('gone') ? 'denied' : 'unavailable');
  };
  const cache = open();
  const prepare = async () => [
    await cache.prepare('http://a/gone', BOX),
    await cache.prepare('http://b/busy', BOX),
  ];
  expect(await prepare()).toEqual([null, null]);
  expect(await prepare()).toEqual([null, null]);
  expect(asked).toHaveLength(2);
  now += 60_000;
  await prepare();
  expect(asked).toEqual(['http://a/gone', 'http://b/busy', 'http://b/busy']);
  // The network has corrected the clock.
  now -= DAY_MS;
  await prepare();
  expect(asked).toHaveLength(5);
});

it('tries a picture again that could not be made or stored, and never one that is none', async () => {
  shrink = async (file) => {
    if (`${file}`.endsWith('good')) return file;
    throw new Failure(`${file}`.endsWith('late') ? 'timeout' : 'format');
  };
  // Nothing can be written there, as on a full disk.
  await rm(folder, { recursive: true });
  await writeFile(folder, '');
  const cache = open();
  const prepare = async () => [
    await cache.prepare('http://a/good', BOX),
    await cache.prepare('http://a/late', BOX),
    await cache.prepare('http://a/page', BOX),
  ];
  expect(await prepare()).toEqual([null, null, null]);
  now += 60_000;
  await rm(folder);
  shrink = async (file) => file;
  expect(await prepare()).toEqual([expect.any(String), expect.any(String), null]);
});

it('gives up on a server that never answers, not on the others', async () => {
  answer = async (address) => {
    if (address.startsWith('http://silent')) throw new Failure('timeout');
    return Buffer.from(address);
  };
  const cache = open();
  for (let i = 0; i < 10; i++) await cache.prepare(`http://silent/${i}`, BOX);
  expect(asked).toHaveLength(3);
  expect(await cache.prepare('http://a/1', BOX)).not.toBeNull();
});

it('loads ten at a time, the last ones asked for first, and drops what was scrolled past', async () => {
  const finish: (() => void)[] = [];
  answer = (address) => new Promise((resolve) => finish.push(() => resolve(Buffer.from(address))));
  const cache = open();
  const all = Array.from({ length: 115 }, (_, i) => cache.prepare(`http://a/${i}`, BOX));
  const results = Promise.allSettled(all);
  await expect(all[14]).rejects.toMatchObject({ code: 'aborted' });
  expect(asked).toHaveLength(10);
  finish.shift()!();
  await expect.poll(() => asked.length).toBe(11);
  expect(asked[10]).toBe('http://a/114');
  const ending = setInterval(() => finish.splice(0).forEach((end) => void end()), 1);
  const dropped = (await results).filter(({ status }) => status === 'rejected');
  clearInterval(ending);
  expect(dropped).toHaveLength(5);
});

it.each(['', 'no address', 'file:///etc/passwd', 'data:image/png;base64,AAAA', 'http://'])(
  'asks nobody for "%s"',
  async (address) => {
    expect(await open().prepare(address, BOX)).toBeNull();
    expect(asked).toEqual([]);
  },
);
