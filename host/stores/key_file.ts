import { randomBytes } from 'node:crypto';
import { readFile, rename, writeFile } from 'node:fs/promises';
import { KEY_BYTES } from './seal.ts';
import { SealedBox } from './sealed_box.ts';

/** Null when there is none. */
export async function readKeyFile(path: string) {
  const key = await readFile(path).catch((error) => {
    if (error.code === 'ENOENT') return null;
    throw error;
  });
  return key?.length === KEY_BYTES ? key : null;
}

/** For a new box in `folder`: what was sealed there with an earlier key can never be read again. */
export async function makeKeyFile(path: string, folder: string) {
  await SealedBox.destroy(folder);
  const key = randomBytes(KEY_BYTES);
  await replaceFile(path, key);
  return key;
}

/** Replaces the file atomically. Only its owner can read it. */
export async function replaceFile(path: string, content: string | Buffer) {
  await writeFile(`${path}.new`, content, { mode: 0o600, flush: true });
  await rename(`${path}.new`, path);
}
