import { realpathSync } from 'node:fs';
import { lstat, realpath } from 'node:fs/promises';
import { dirname, join, sep } from 'node:path';
import { Failure, FOLDERS, type Folder } from '#platform/contract.ts';
import type { Folders } from '../folders.ts';

/**
 * Holds files while they are written. It is on the same disk as their target, so the final rename is atomic.
 */
const UNFINISHED = '.unfinished';

/** Maps the page's paths to paths on the disk, and refuses any that would lead out of our folders. */
export class OwnPaths {
  readonly #roots: Record<Folder, string>;

  constructor(folders: Folders) {
    const roots = FOLDERS.map((name) => [name, realpathSync(folders[name])]);
    this.#roots = Object.fromEntries(roots);
  }

  /** Returns the base folder of a path. "cache/" names the base folder itself. */
  rootOf(path: string) {
    const name = FOLDERS.find((folder) => path === folder || path.startsWith(`${folder}/`));
    if (!name) throw refusal(path);
    return this.#roots[name];
  }

  unfinishedOf(path: string) {
    return join(this.rootOf(path), UNFINISHED);
  }

  isUnfinished(path: string) {
    return path.split('/')[1] === UNFINISHED;
  }

  /** Returns the location on the disk, whether or not the file exists. */
  async locate(path: string) {
    const root = this.rootOf(path);
    const names = path.split('/').slice(1);
    const isOrdinary = (name: string) => name !== '' && name !== '.' && name !== '..' && !name.includes('\0');
    if (names.length === 0 || !names.every(isOrdinary) || this.isUnfinished(path)) throw refusal(path);
    const place = join(root, ...names);
    const folder = await nearestReal(dirname(place));
    if (folder !== root && !folder.startsWith(root + sep)) throw refusal(path);
    return place;
  }

  /**
   * Like `locate`, but also checks a symbolic link in the last segment, which opening the file would follow.
   */
  async locateContent(path: string) {
    const place = await this.locate(path);
    const facts = await lstat(place).catch(() => null);
    if (facts?.isSymbolicLink()) throw refusal(path);
    return place;
  }
}

/** Returns the real path of the nearest ancestor folder that exists. */
async function nearestReal(folder: string): Promise<string> {
  try {
    return await realpath(folder);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    return nearestReal(dirname(folder));
  }
}

const refusal = (path: string) => new Failure('address', `no path of ours: ${path}`);
