import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';

/**
 * Creates an empty folder for this process alone, named `path` with the process id behind it. Folders that
 * processes have left there when they were killed are removed.
 */
export function passingFolder(path) {
  const [parent, prefix] = [dirname(path), `${basename(path)}.`];
  mkdirSync(parent, { recursive: true });
  for (const name of readdirSync(parent)) {
    const owner = name.startsWith(prefix) && name.slice(prefix.length);
    if (owner && (Number(owner) === process.pid || !existsSync(`/proc/${owner}`)))
      rmSync(join(parent, name), { recursive: true, force: true });
  }
  const folder = `${path}.${process.pid}`;
  mkdirSync(folder);
  return folder;
}
