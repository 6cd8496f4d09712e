import { closeSync, mkdirSync, openSync } from 'node:fs';
import { join } from 'node:path';
import koffi from 'koffi';
import { Failure } from '../../src/platform/contract.ts';

const LOCK_EX = 2;
const LOCK_NB = 4;
const flock = koffi.load('libc.so.6').func('int flock(int file, int how)');

/** Makes the folder where it is missing and keeps others out until the answer is called. */
export function lockFolder(folder: string) {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // The system takes this lock back however the process ends. The file stays: without it two could hold one.
  const file = openSync(join(folder, 'lock'), 'a', 0o600);
  if (flock(file, LOCK_EX | LOCK_NB) !== 0) {
    closeSync(file);
    throw new Failure('in-use', 'another process has this folder open');
  }
  return () => closeSync(file);
}
