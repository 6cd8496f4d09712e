import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import type { SecretCalls } from '#platform/contract.ts';
import { openFolders } from '../folders.ts';
import { createSecrets } from './secrets.ts';
import type { Keyring } from './system_keyring.ts';

const key = Buffer.alloc(32, 3);
const works: Keyring = async () => key;
const isEmpty: Keyring = async (_, mayMake) => (mayMake ? key : null);
const fails: Keyring = () => Promise.reject(new Error('no keyring'));
const changed: Keyring = async () => Buffer.alloc(32, 4);

it.each<[string, Keyring, Keyring, string]>([
  ['a keyring that works', works, works, 'kept'],
  ['no keyring', fails, fails, 'kept'],
  ['a keyring that comes later', fails, changed, 'kept'],
  // Untouched until the keyring is back.
  ['a keyring that is gone for now', works, fails, 'no keyring'],
  ['a keyring that lost its key', works, isEmpty, 'the system keyring has no key for'],
])('with %s', async (_, before, after, outcome) => {
  const folders = openFolders(mkdtempSync(join(tmpdir(), 'korvello-secrets-')));
  const run = async (keyring: Keyring, work: (calls: SecretCalls) => Promise<unknown>) => {
    const ability = createSecrets(folders, keyring);
    const result = await work(ability.connect({} as never)).catch((error) => error.message);
    await ability.close?.();
    return result;
  };
  await run(before, (secrets) =>
    Promise.all(['a', 'b', '__proto__'].map((name) => secrets.secretWrite(name, `kept ${name}`))),
  );
  const readAll = (secrets: SecretCalls) =>
    Promise.all(['a', 'b', '__proto__'].map((name) => secrets.secretRead(name)));
  const found = await run(after, readAll);
  if (outcome === 'kept') expect(found).toEqual(['kept a', 'kept b', 'kept __proto__']);
  else expect(found).toContain(outcome);
  expect(await run(before, readAll)).toEqual(['kept a', 'kept b', 'kept __proto__']);

  for (const name of readdirSync(folders.own, { recursive: true }) as string[]) {
    const path = join(folders.own, name);
    expect(statSync(path).mode & 0o077, name).toBe(0);
    if (statSync(path).isFile()) expect(readFileSync(path).includes('kept a')).toBe(false);
  }
  rmSync(join(folders.own, '..'), { recursive: true });
});

it('keeps the box open that it opened once the keyring was back', async () => {
  const folders = openFolders(mkdtempSync(join(tmpdir(), 'korvello-secrets-')));
  await createSecrets(folders, works).close?.();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const keyring = vi.fn(works).mockRejectedValueOnce(new Error('no keyring'));
  const secrets = createSecrets(folders, keyring);
  const { secretRead } = secrets.connect({} as never);
  await expect(secretRead('a')).rejects.toThrow('no keyring');
  vi.advanceTimersByTime(20_000);
  await expect(secretRead('a')).rejects.toThrow('no keyring');
  vi.advanceTimersByTime(10_000);
  expect(await secretRead('a')).toBeNull();
  vi.advanceTimersByTime(20_000);
  expect(await secretRead('a')).toBeNull();
  await secrets.close?.();
  vi.useRealTimers();
  rmSync(join(folders.own, '..'), { recursive: true });
});
