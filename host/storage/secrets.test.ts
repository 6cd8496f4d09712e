import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { SecretCalls } from '#platform/contract.ts';
import { openFolders } from '../folders.ts';
import { createSecrets } from './secrets.ts';
import type { Keyring } from './system_keyring.ts';

const open: Keyring = async () => Buffer.alloc(32, 3);
const locked: Keyring = () => Promise.reject(new Error('locked'));
/** Open, but without our key: it makes another one. */
const emptied: Keyring = async () => Buffer.alloc(32, 4);

/** An installation whose keyring differs from one start to the next. */
function install() {
  const folders = openFolders(mkdtempSync(join(tmpdir(), 'korvello-secrets-')));
  onTestFinished(() => rmSync(join(folders.own, '..'), { recursive: true }));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  async function start<T>(keyring: Keyring, use: (secrets: SecretCalls) => Promise<T>) {
    const ability = createSecrets(folders, keyring);
    const result = await use(ability.connect({} as never));
    await ability.close?.();
    return result;
  }
  const write = (values: Record<string, string>) => (secrets: SecretCalls) =>
    Promise.all(Object.entries(values).map(([name, text]) => secrets.secretWrite(name, text)));
  const read = (secrets: SecretCalls) => Promise.all(['a', 'b', '__proto__'].map(secrets.secretRead));
  return { own: folders.own, warn, start, write, read };
}

it.each<[string, Keyring, Keyring]>([
  ['a keyring', open, open],
  ['no keyring', locked, locked],
  ['a keyring that comes later', locked, open],
])('keeps secrets with %s', async (_, first, second) => {
  const { own, start, write, read } = install();
  await start(first, write({ a: 'kept a', ['__proto__']: 'kept' }));
  expect(await start(second, read)).toEqual(['kept a', null, 'kept']);
  for (const name of readdirSync(own, { recursive: true }) as string[]) {
    const path = join(own, name);
    expect(statSync(path).mode & 0o077, name).toBe(0);
    if (statSync(path).isFile()) expect(readFileSync(path).includes('kept a')).toBe(false);
  }
});

it('keeps secrets elsewhere while the keyring is locked, and joins them once it is open', async () => {
  const { own, start, write, read } = install();
  const areLocked = (secrets: SecretCalls) => secrets.secretsAreLocked();
  await start(open, write({ a: 'old', b: 'old', ['__proto__']: 'old' }));
  expect(await start(locked, areLocked)).toBe(true);
  expect(await start(locked, read)).toEqual([null, null, null]);
  await start(locked, async (secrets) => {
    await write({ a: 'new' })(secrets);
    await secrets.secretDelete('b');
  });
  expect(await start(locked, read)).toEqual(['new', null, null]);
  // The second time, nothing is left that could replace what was written since.
  expect(await start(open, read)).toEqual(['new', null, 'old']);
  await start(open, write({ a: 'newest' }));
  expect(await start(open, read)).toEqual(['newest', null, 'old']);
  expect(await start(open, areLocked)).toBe(false);
  expect(readdirSync(own).sort()).toEqual(['secrets', 'secrets.keyring']);
});

it('sets the store aside when an open keyring has lost its key, but not what came while it was locked', async () => {
  const { own, warn, start, write, read } = install();
  await start(open, write({ a: 'old', b: 'old' }));
  await start(locked, write({ a: 'new' }));
  expect(await start(emptied, read)).toEqual(['new', null, null]);
  expect(await start(emptied, read)).toEqual(['new', null, null]);
  expect(readdirSync(own).filter((name) => name.startsWith('secrets.unreadable-'))).toHaveLength(1);
  expect(warn).toHaveBeenCalledWith(expect.stringContaining('secrets.unreadable-'));
});
