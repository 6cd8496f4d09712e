/*
 * Damages the key files of a real store in a temporary folder and checks what survives. A shared
 * helper creates the store with one entry, and each further add is a complete cycle of opening,
 * listing, writing and closing, like a restart. The names it returns therefore show whether the
 * earlier data could still be read.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { openWithKeyFile } from './key_file.ts';
import { SealedBox } from './sealed_box.ts';

type Damage = (path: string, key: Buffer) => void;
/**
 * Changes only the first byte. The length stays right, so the damage shows only when the box
 * refuses the key.
 */
const flipBit: Damage = (path, key) =>
  writeFileSync(
    path,
    key.map((byte, at) => (at ? byte : byte ^ 1)),
  );
/**
 * Nine bytes have the wrong length, so readKey treats the file like a missing one.
 */
const truncate: Damage = (path, key) => writeFileSync(path, key.subarray(0, 9));

async function open() {
  const own = mkdtempSync(join(tmpdir(), 'korvello-key-'));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Registered before the store is created, so the folder is removed even if a later step fails.
  onTestFinished(() => {
    warn.mockRestore();
    rmSync(own, { recursive: true });
  });
  const keyPath = join(own, 'store.key');
  /** Returns the names that the store held before `name` was added. */
  async function add(name: string) {
    const box = await openWithKeyFile(join(own, 'store'), keyPath);
    const names = box.keys();
    await box.put(name, Buffer.from(name));
    await box.close();
    return names;
  }
  await add('account');
  return { own, warn, add, key: readFileSync(keyPath), paths: [keyPath, `${keyPath}.copy`] as const };
}

it.each<[string, Damage]>([
  ['truncated', truncate],
  ['changed in one byte', flipBit],
  ['missing', (path) => rmSync(path)],
])('opens a store with the other copy of its key when one is %s, and mends that', async (_, damage) => {
  const { add, key, paths, warn } = await open();
  const expected = ['account'];
  // The second round damages the copy, so it passes only if the first round mended the main file.
  // Each path also serves as the name of the entry added.
  for (const path of paths) {
    damage(path, key);
    expect(await add(path)).toEqual(expected);
    expected.push(path);
    expect(paths.map((each) => readFileSync(each))).toEqual([key, key]);
  }
  expect(warn).not.toHaveBeenCalled();
});

it.each<[string, Damage]>([
  ['truncated', truncate],
  ['changed', flipBit],
  ['missing', (path) => rmSync(path)],
])('sets a store aside and starts afresh when both copies of its key are %s', async (_, damage) => {
  const { own, add, key, paths, warn } = await open();
  for (const path of paths) damage(path, key);

  expect(await add('later')).toEqual([]);
  expect(await add('last')).toEqual(['later']);
  const aside = join(own, readdirSync(own).find((name) => name.includes('unreadable'))!);
  // Exactly one warning: the second add opens the new store normally.
  expect(warn.mock.calls).toEqual([[expect.stringContaining(aside)]]);
  // The old data were moved, not changed, so the original key still opens them.
  const rescued = await SealedBox.open(aside, key);
  expect(String(await rescued.get('account'))).toBe('account');
  await rescued.close();
});

it('opens a store on a full disk if its key is there, and a new one as soon as there is space', async () => {
  const { own, add, paths } = await open();
  const [keyPath, copyPath] = paths;
  rmSync(copyPath);
  // Writing through this link fails with ENOSPC, as on a full disk. The copy cannot be restored,
  // but the main key file is intact and that is enough.
  symlinkSync('/dev/full', `${copyPath}.new`);
  expect(await add('later')).toEqual(['account']);

  for (const name of readdirSync(own)) rmSync(join(own, name), { recursive: true });
  symlinkSync('/dev/full', `${keyPath}.new`);
  // No key file exists now, so the failure must reach the caller before anything is put into a box
  // whose key would be lost.
  await expect(add('first')).rejects.toMatchObject({ code: 'ENOSPC' });
  rmSync(`${keyPath}.new`);
  expect(await add('first')).toEqual([]);
});
