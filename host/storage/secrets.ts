import { existsSync } from 'node:fs';
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { SecretCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { withFileFailures } from '../files/file_failures.ts';
import type { Folders } from '../folders.ts';
import { deleteKeyFile, hasKeyFile, openOrSetAside, openWithKeyFile, replaceFile } from './key_file.ts';
import type { SealedBox } from './sealed_box.ts';
import { askSystemKeyring, type Keyring } from './system_keyring.ts';

const PAUSE_AFTER_FAILURE_MS = 30_000;
/** Long enough to type the password that opens the keyring. */
const KEYRING_MS = 20_000;
/** Last time nobody did. */
const LOCKED_KEYRING_MS = 5000;
/** How the second store remembers that a secret was removed. No secret is an empty text. */
const REMOVED = Buffer.alloc(0);

interface OpenStore {
  readonly box: SealedBox;
  /** The keyring is locked or absent. This store serves until it is back. */
  readonly isSecond?: boolean;
}

/** Secrets in an encrypted box. Start-up does not wait for it to open, because a keyring can be slow. */
export function createSecrets(folders: Folders, askKeyring = askSystemKeyring): Ability<SecretCalls> {
  let opening: Promise<OpenStore> | null = null;
  function open() {
    if (opening) return opening;
    opening = openStore(folders, askKeyring);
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
          const text = await (await open()).box.get(key);
          return text?.length ? Buffer.from(text).toString() : null;
        },
        secretWrite: async (key, text) => (await open()).box.put(key, Buffer.from(text)),
        async secretDelete(key) {
          const { box, isSecond } = await open();
          await (isSecond ? box.put(key, REMOVED) : box.remove(key));
        },
        secretsAreLocked: async () => !!(await open()).isSecond,
      }),
    async close() {
      const store = await opening?.catch(() => null);
      await store?.box.close();
    },
  };
}

/**
 * The key lies in the system keyring, or in a file that only its owner can read where the first
 * start found no keyring. While the keyring is locked or absent, its store stays as it is and a
 * second one with a key file serves.
 */
async function openStore({ own }: Folders, askKeyring: Keyring): Promise<OpenStore> {
  const folder = join(own, 'secrets');
  const secondFolder = join(own, 'secrets.second');
  const keyPath = join(own, 'secrets.key');
  const namePath = join(own, 'secrets.keyring');

  if (!existsSync(namePath)) {
    // Any fault means that there is no keyring to rely on.
    const key = hasKeyFile(keyPath) ? null : await askKeyring(own, KEYRING_MS).catch(() => null);
    if (!key) return { box: await openWithKeyFile(folder, keyPath) };
    // The name stays the same when the folder is moved.
    await replaceFile(namePath, own);
    return { box: await openOrSetAside(folder, key) };
  }
  const hasSecond = hasKeyFile(keyPath);
  const name = await readFile(namePath, 'utf8');
  // A keyring that is open but has lost our key makes a new one, and the old store is set aside.
  const key = await askKeyring(name, hasSecond ? LOCKED_KEYRING_MS : KEYRING_MS).catch((error) => {
    console.warn(`The saved sign-in cannot be read for now: ${error.message}`);
  });
  if (!key) return { box: await openWithKeyFile(secondFolder, keyPath), isSecond: true };
  if (hasSecond) {
    const [first, second] = [await openOrSetAside(folder, key), await openWithKeyFile(secondFolder, keyPath)];
    await addNewer(first, second);
    await rm(secondFolder, { recursive: true });
    await deleteKeyFile(keyPath);
  }
  return { box: await openOrSetAside(folder, key) };
}

/** Closes both, so that the disk has everything before the second store is deleted. */
async function addNewer(first: SealedBox, second: SealedBox) {
  for (const name of second.keys()) {
    const text = await second.get(name);
    if (text) await (text.length > 0 ? first.put(name, text) : first.remove(name));
  }
  await first.close();
  await second.close();
}
