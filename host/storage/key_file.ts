import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { copyFile, readFile, rename, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { Failure } from '#platform/contract.ts';
import { KEY_BYTES } from './seal.ts';
import { SealedBox } from './sealed_box.ts';
import { syncFolderOf } from './sync_folder.ts';

/** Opens the box in `folder` with the key in `keyPath`. A missing or damaged key file is replaced. */
export async function openWithKeyFile(folder: string, keyPath: string) {
  const stored = await readFile(keyPath).catch((error) => {
    if (error.code === 'ENOENT') return null;
    throw error;
  });
  const isWhole = stored?.length === KEY_BYTES;
  const key = isWhole ? stored : randomBytes(KEY_BYTES);
  const box = await openOrSetAside(folder, key, keyPath);
  if (!isWhole) await replaceFile(keyPath, key);
  return box;
}

/**
 * Opens the box in `folder`. One that this key cannot read is moved aside, together with a copy of its key file, and
 * an empty box takes its place. It is never deleted, because the right key may still be in a backup.
 */
export async function openOrSetAside(folder: string, key: Uint8Array, keyPath?: string) {
  try {
    return await SealedBox.open(folder, key);
  } catch (error) {
    if (!(error instanceof Failure && error.code === 'protocol')) throw error;
  }
  const aside = `${folder}.unreadable-${Date.now()}`;
  await rename(folder, aside);
  if (keyPath && existsSync(keyPath)) await copyFile(keyPath, join(aside, basename(keyPath)));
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
