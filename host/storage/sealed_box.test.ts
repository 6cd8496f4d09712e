import { fork } from 'node:child_process';
import { once } from 'node:events';
import {
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Seal } from './seal.ts';
import { SealedBox } from './sealed_box.ts';

const KEY = Buffer.alloc(32, 1);
const SMALL = Buffer.from('small');
const LARGE = Buffer.alloc(3_000_000, 'large');
let folder: string;
let box: SealedBox;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  folder = mkdtempSync(join(tmpdir(), 'korvello-box-'));
  box = await SealedBox.open(folder, KEY);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await box.close();
  rmSync(folder, { recursive: true });
});
async function reopen(whileClosed: (path: string) => void = () => {}) {
  await box.close();
  whileClosed(join(folder, 'values'));
  box = await SealedBox.open(folder, KEY);
}
const read = async (name: string) => {
  const value = await box.get(name);
  return value && Buffer.from(value);
};

it('gives back the last value of each name, at once and after a restart', async () => {
  const names = ['', '__proto__', 'cache_é\n/..', 'x'.repeat(5000)];
  for (const name of names) void box.put(name, Buffer.from(`value of ${name}`));
  // The large one takes longer to seal than the small one after it.
  void box.put('changed', LARGE);
  void box.put('changed', SMALL);
  void box.put('removed', SMALL);
  const written = box.remove('removed', 'never there');
  const check = async () => {
    expect(box.keys().sort()).toEqual([...names, 'changed'].sort());
    for (const name of names) expect(String(await read(name))).toBe(`value of ${name}`);
    expect(await read('changed')).toEqual(SMALL);
    expect(await read('removed')).toBeNull();
  };
  await check();
  await written;
  await check();
  await reopen();
  await check();
});

it.each([
  ['cut in half', (path: string) => truncateSync(path, Math.floor(statSync(path).size / 2)), ['first']],
  [
    'cut within its last value',
    (path: string) => truncateSync(path, statSync(path).size - 1),
    ['first', 'middle'],
  ],
  ['full of zeros', (path: string) => writeFileSync(path, Buffer.alloc(statSync(path).size)), []],
  ['empty', (path: string) => writeFileSync(path, ''), []],
  [
    'damaged between two values',
    (path: string) => {
      const bytes = readFileSync(path);
      bytes.fill(0, bytes.indexOf('middle') - 10, bytes.indexOf('middle') + 30);
      writeFileSync(path, bytes);
    },
    ['first', 'last'],
  ],
])('keeps what is left of a file that is %s, and goes on', async (_, damage, left) => {
  for (const name of ['first', 'middle', 'last']) await box.put(name, LARGE.subarray(0, 100_000));
  await reopen(damage);
  expect(box.keys()).toEqual(left);
  await box.put('new', SMALL);
  await reopen();
  expect(box.keys()).toEqual([...left, 'new']);
  for (const name of left) expect((await read(name))?.equals(LARGE.subarray(0, 100_000))).toBe(true);
});

it('survives any one flipped byte with the previous value, and never revives a removed one', async () => {
  const path = join(folder, 'values');
  await box.put('account', Buffer.from('old'));
  await box.put('removed', SMALL);
  const from = statSync(path).size;
  await box.put('account', Buffer.from('new'));
  const removalAt = statSync(path).size;
  await box.remove('removed');
  await box.put('last', SMALL);
  const whole = readFileSync(path);
  for (let at = from; at < whole.indexOf('last') - 20; at++) {
    vi.mocked(console.warn).mockClear();
    await reopen(() =>
      writeFileSync(
        path,
        whole.map((byte, place) => (place === at ? byte ^ 0x10 : byte)),
      ),
    );
    expect([String(await read('account')), await read('removed')], `byte ${at}`).toEqual([
      at < removalAt ? 'old' : 'new',
      null,
    ]);
    expect(console.warn).toHaveBeenCalledOnce();
  }
});

it('opens a file whose records have no checksum of the body', async () => {
  const body = Buffer.concat(await new Seal(KEY).seal('a', SMALL));
  const named = Buffer.from('KREC............a');
  named.writeUInt32LE(1, 8);
  named.writeUInt32LE(body.length, 12);
  named.writeUInt32LE(crc32(named.subarray(8)), 4);
  await reopen((path) => writeFileSync(path, Buffer.concat([named, body])));
  await box.put('b', LARGE);
  await reopen();
  expect([await read('a'), (await read('b'))?.length]).toEqual([SMALL, LARGE.length]);
  expect(console.warn).not.toHaveBeenCalled();
});

it('refuses a change once it is closing', async () => {
  void box.close();
  await expect(box.put('late', SMALL)).rejects.toMatchObject({ code: 'closed' });
});

it('refuses another key, and another process at the same time', async () => {
  await box.put('secret', SMALL);
  await expect(SealedBox.open(folder, KEY)).rejects.toMatchObject({ code: 'in-use' });
  const other = fork(new URL('../testing/second_opener.ts', import.meta.url), [folder]);
  expect(await once(other, 'message')).toEqual(['in-use', undefined]);
  await box.close();
  await expect(SealedBox.open(folder, Buffer.alloc(32, 2))).rejects.toMatchObject({ code: 'protocol' });
  box = await SealedBox.open(folder, KEY);
  expect(await read('secret')).toEqual(SMALL);
  expect(readFileSync(join(folder, 'values')).includes(SMALL)).toBe(false);
});

it('gives space back without losing what is written and read meanwhile', async () => {
  // The first attempt finds the disk full. Its unfinished copy would keep it full.
  symlinkSync('/dev/full', join(folder, 'values.new'));
  for (let round = 0; round < 20; round++) {
    void box.put(`small ${round}`, Buffer.from(String(round)));
    await box.put('large', LARGE);
    expect((await read('large'))?.equals(LARGE)).toBe(true);
  }
  await box.remove('large');
  await box.compact();
  await reopen();
  expect(statSync(join(folder, 'values')).size).toBeLessThan(2_000_000);
  expect(box.keys()).toHaveLength(20);
  for (let round = 0; round < 20; round++) expect(String(await read(`small ${round}`))).toBe(String(round));
});
