import { closeSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { Failure } from '#platform/contract.ts';
import { lockFile } from './file_lock.ts';

/** Makes the folder where it is missing and keeps others out until the answer is called. */
export function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // The file stays for good: without it two could hold a lock, each of a file of its own.
  const file = lockFile(join(folder, 'lock'));
  if (file === null) throw new Failure('in-use', 'another process has this folder open');
  return () => closeSync(file);
}
