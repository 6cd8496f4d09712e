import { randomUUID } from 'node:crypto';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** Writes the bytes to a new file in `unfinished`, which takes its place once the disk has it. */
export async function replaceFile(place: string, bytes: Uint8Array, unfinished: string) {
  await mkdir(unfinished, { recursive: true, mode: 0o700 });
  const path = join(unfinished, randomUUID());
  const file = await open(path, 'wx', 0o600);
  try {
    try {
      await file.writeFile(bytes);
      await file.datasync();
    } finally {
      await file.close();
    }
    await mkdir(dirname(place), { recursive: true, mode: 0o700 });
    await rename(path, place);
  } catch (error) {
    // A full disk needs the space.
    await rm(path, { force: true });
    throw error;
  }
}
