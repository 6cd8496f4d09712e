import { closeSync, openSync } from 'node:fs';
import koffi from 'koffi';

const LOCK_EXCLUSIVE_NOW = 2 | 4;
const WOULD_WAIT = 11;
const flock = koffi.load('libc.so.6').func('int flock(int file, int operation)');

/**
 * The open file, which belongs to us until it is closed; null when somebody else has it. The kernel frees it
 * with the process, however that ends. Disks without locks let everybody in.
 */
export function lockFile(path: string) {
  const file = openSync(path, 'a+', 0o600);
  if (flock(file, LOCK_EXCLUSIVE_NOW) === 0 || koffi.errno() !== WOULD_WAIT) return file;
  closeSync(file);
  return null;
}
