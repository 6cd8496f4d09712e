import { closeSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { Failure } from '#platform/contract.ts';
import { lockFile } from './file_lock.ts';

/** Creates the folder if needed and locks it. Returns a function that releases the lock. */
export function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // The lock file is never deleted. Otherwise two processes could each lock a different file of that name.
  const file = lockFile(join(folder, 'lock'));
  if (file === null) throw new Failure('in-use', 'another process has this folder open');
  return () => closeSync(file);
}
