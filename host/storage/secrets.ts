import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { Failure, type SecretCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { withFileFailures } from '../files/file_failures.ts';
import type { Folders } from '../folders.ts';
import { hasKeyFile, openOrSetAside, openWithKeyFile, replaceFile } from './key_file.ts';
import type { SealedBox } from './sealed_box.ts';
import { askSystemKeyring, type Keyring } from './system_keyring.ts';

const PAUSE_AFTER_FAILURE_MS = 30_000;

/** Secrets in an encrypted box. Start-up does not wait for it to open, because a keyring can be slow. */
export function createSecrets(folders: Folders, askKeyring = askSystemKeyring): Ability<SecretCalls> {
  let opening: Promise<SealedBox> | null = null;
  function open() {
    if (opening) return opening;
    opening = openBox(folders, askKeyring);
    opening.catch(() => {
      // The failure is kept for a while. Otherwise every call would wait for a keyring that hangs.
      setTimeout(() => {
        opening = null;
      }, PAUSE_AFTER_FAILURE_MS).unref();
    });
    return opening;
  }
  void open();
  return {
    connect: () =>
      withFileFailures<SecretCalls>({
        async secretRead(key) {
          const text = await (await open()).get(key);
          return text && Buffer.from(text).toString();
        },
        secretWrite: async (key, text) => (await open()).put(key, Buffer.from(text)),
        secretDelete: async (key) => (await open()).remove(key),
      }),
    async close() {
      const box = await opening?.catch(() => null);
      await box?.close();
    },
  };
}

/**
 * The key lies in the system keyring, or in a file that only its owner can read where there is no keyring.
 * The first choice holds for good: with another key everything would be lost.
 */
async function openBox({ own }: Folders, askKeyring: Keyring) {
  const folder = join(own, 'secrets');
  const keyPath = join(own, 'secrets.key');
  const namePath = join(own, 'secrets.keyring');
  const open = (key: Buffer) => openOrSetAside(folder, key);

  if (hasKeyFile(keyPath)) return openWithKeyFile(folder, keyPath);
  if (existsSync(namePath)) {
    const name = await readFile(namePath, 'utf8');
    const key = await askKeyring(name, false);
    if (key) return open(key);
    throw new Failure('unavailable', `the system keyring has no key for ${name}`);
  }
  // Any fault means that there is no keyring to rely on.
  const key = await askKeyring(own, true).catch(() => null);
  if (!key) return openWithKeyFile(folder, keyPath);
  // The name stays the same when the folder is moved.
  await replaceFile(namePath, own);
  return open(key);
}
