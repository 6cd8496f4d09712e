import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { copyFile, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { Failure } from '#platform/contract.ts';
import { KEY_BYTES } from './seal.ts';
import { SealedBox } from './sealed_box.ts';
import { syncFolderOf } from './sync_folder.ts';

/** One flipped bit in a key costs all that it protects, so each key file has a copy beside it. */
const copyOf = (keyPath: string) => `${keyPath}.copy`;

export const hasKeyFile = (keyPath: string) => existsSync(keyPath) || existsSync(copyOf(keyPath));

export async function deleteKeyFile(keyPath: string) {
  for (const path of [keyPath, copyOf(keyPath)]) await rm(path, { force: true });
}

/**
 * Opens the box in `folder` with the key in `keyPath` or in its copy. Once a key has opened the box, it
 * replaces a file that is missing or damaged.
 */
export async function openWithKeyFile(folder: string, keyPath: string) {
  const paths = [keyPath, copyOf(keyPath)];
  const stored = await Promise.all(paths.map(readKey));
  const { key, box } = await openWithOneOf(folder, stored, keyPath);
  try {
    for (const [at, path] of paths.entries()) if (!stored[at]?.equals(key)) await replaceFile(path, key);
  } catch (error) {
    // On a full disk one file has to do. Without any, whatever the box receives would
    // be lost at the next start.
    if (!stored.some((known) => known?.equals(key))) {
      await box.close();
      throw error;
    }
  }
  return box;
}

async function openWithOneOf(folder: string, stored: readonly (Buffer | null)[], keyPath: string) {
  const keys = stored.filter((key) => key !== null);
  for (const key of keys) {
    const box = await SealedBox.open(folder, key).catch(nullIfOtherKey);
    if (box) return { key, box };
  }
  const key = keys[0] ?? randomBytes(KEY_BYTES);
  return { key, box: await openOrSetAside(folder, key, keyPath) };
}

/** Null when the file is missing, or was cut short. */
async function readKey(path: string) {
  const key = await readFile(path).catch((error) => {
    if (error.code === 'ENOENT') return null;
    throw error;
  });
  return key?.length === KEY_BYTES ? key : null;
}

function nullIfOtherKey(error: unknown) {
  if (error instanceof Failure && error.code === 'protocol') return null;
  throw error;
}

/**
 * Opens the box in `folder`. One that this key cannot read is moved aside, together with a
 * copy of its key file, and an empty box takes its place. It is never deleted, because the
 * right key may still be in a backup.
 */
export async function openOrSetAside(folder: string, key: Uint8Array, keyPath?: string) {
  const box = await SealedBox.open(folder, key).catch(nullIfOtherKey);
  if (box) return box;
  const aside = `${folder}.unreadable-${Date.now()}`;
  await rename(folder, aside);
  for (const path of keyPath ? [keyPath, copyOf(keyPath)] : [])
    if (existsSync(path)) await copyFile(path, join(aside, basename(path)));
  await syncFolderOf(aside);
  console.warn(
    `The key of ${folder} is missing or damaged. Starting afresh; the old data are kept in ${aside}.`,
  );
  return SealedBox.open(folder, key);
}

/** Replaces the file atomically. Only its owner can read it. */
export async function replaceFile(path: string, content: string | Buffer) {
  await writeFile(`${path}.new`, content, { mode: 0o600, flush: true });
  await rename(`${path}.new`, path);
  await syncFolderOf(path);
}
