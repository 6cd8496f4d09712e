import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { openWithKeyFile } from './key_file.ts';
import { SealedBox } from './sealed_box.ts';

it.each<[string, (path: string, key: Buffer) => void]>([
  ['truncated', (path, key) => writeFileSync(path, key.subarray(0, 9))],
  [
    'changed in one byte',
    (path, key) =>
      writeFileSync(
        path,
        key.map((byte, at) => (at ? byte : byte ^ 1)),
      ),
  ],
  ['missing', (path) => rmSync(path)],
])('sets a store aside and starts afresh when its key is %s', async (_, damage) => {
  const own = mkdtempSync(join(tmpdir(), 'korvello-key-'));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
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
  const key = readFileSync(keyPath);
  damage(keyPath, key);

  expect(await add('later')).toEqual([]);
  expect(await add('last')).toEqual(['later']);
  const aside = join(own, readdirSync(own).find((name) => name.includes('unreadable'))!);
  expect(warn.mock.calls).toEqual([[expect.stringContaining(aside)]]);
  const rescued = await SealedBox.open(aside, key);
  expect(String(await rescued.get('account'))).toBe('account');
  await rescued.close();
});
