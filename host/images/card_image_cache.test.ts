import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Failure, type FailureCode } from '#platform/contract.ts';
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

it.each<[string, FailureCode, where?: 'here']>([
  ['its server refuses it', 'unavailable'],
  ['a network has a certificate of its own', 'tls'],
  ['there is no way to its server', 'unreachable'],
  ['a web page comes in its place', 'format', 'here'],
  ['this machine is busy', 'timeout', 'here'],
])('asks for a picture once when %s, and again half a minute later', async (_, code, where) => {
  const [well, whole] = [answer, shrink];
  const fail = () => Promise.reject(new Failure(code));
  if (where === 'here') shrink = fail;
  else answer = fail;
  const cache = open();
  const prepare = () => cache.prepare('http://a/1', BOX);
  expect([await prepare(), await prepare()]).toEqual([null, null]);
  expect(asked).toHaveLength(1);
  [answer, shrink] = [well, whole];
  now += 31_000;
  expect(await prepare()).not.toBeNull();
});

it('does not go by a clock that was wrong', async () => {
  const well = answer;
  answer = () => Promise.reject(new Failure('unavailable'));
  const cache = open();
  await cache.prepare('http://a/1', BOX);
  answer = well;
  now -= DAY_MS;
  expect(await cache.prepare('http://a/1', BOX)).not.toBeNull();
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
