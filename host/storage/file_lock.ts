import { closeSync, openSync } from 'node:fs';
import koffi from 'koffi';

const LOCK_EXCLUSIVE_NOW = 2 | 4;
const WOULD_WAIT = 11;
const flock = koffi.load('libc.so.6').func('int flock(int file, int operation)');

/**
 * Opens and locks a file until it is closed. Returns null when another process holds the lock. The kernel
 * releases it however the process ends. On file systems without locks this always succeeds.
 */
export function lockFile(path: string) {
  const file = openSync(path, 'a+', 0o600);
  if (flock(file, LOCK_EXCLUSIVE_NOW) === 0 || koffi.errno() !== WOULD_WAIT) return file;
  closeSync(file);
  return null;
}
