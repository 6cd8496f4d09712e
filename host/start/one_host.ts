import { closeSync, ftruncateSync, readFileSync, writeSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { lockFile } from '../storage/file_lock.ts';

const START_MS = 15_000;

/**
 * Locks the data folder, because two hosts would corrupt its stores. Returns null when another host holds it.
 */
export function takeFolder(own: string) {
  const file = lockFile(lockOf(own));
  if (file === null) return null;
  // A port that an earlier host left may belong to another program by now.
  ftruncateSync(file);
  return {
    tellPort: (port: number) => void writeSync(file, String(port)),
    release: () => closeSync(file),
  };
}

/** Waits for a host that is ending. */
export async function waitForFolder(own: string) {
  for (const end = performance.now() + START_MS; performance.now() < end; await wait(50)) {
    const folder = takeFolder(own);
    if (folder) return folder;
  }
  throw new Error('it does not end');
}

export function isFolderTaken(own: string) {
  const file = lockFile(lockOf(own));
  if (file !== null) closeSync(file);
  return file === null;
}

/** Waits for the host that holds the folder to open its door, and returns its port. */
export async function portOfRunningHost(own: string) {
  for (const end = performance.now() + START_MS; performance.now() < end; await wait(50)) {
    const port = Number(readFileSync(lockOf(own), 'utf8'));
    if (port) return port;
  }
  return null;
}

const lockOf = (own: string) => join(own, 'lock');
