import { realpathSync } from 'node:fs';
import { lstat, realpath } from 'node:fs/promises';
import { dirname, join, sep } from 'node:path';
import { Failure, FOLDERS, type Folder } from '#platform/contract.ts';
import type { Folders } from '../folders.ts';

/** Here files grow until they are whole. On the same disk as their place, so that they get there in one step. */
const UNFINISHED = '.unfinished';

/** Turns paths from the page into those of the disk, and refuses all that would lead out of our folders. */
export class OwnPaths {
  readonly #roots: Record<Folder, string>;

  constructor(folders: Folders) {
    const roots = FOLDERS.map((name) => [name, realpathSync(folders[name])]);
    this.#roots = Object.fromEntries(roots);
  }

  /** The folder itself is named "cache/". */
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

  /** Where the path lies on the disk, whether or not something is there. */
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

  /** Like `locate`, for what is opened: there a link at the end would be followed as well. */
  async locateContent(path: string) {
    const place = await this.locate(path);
    const facts = await lstat(place).catch(() => null);
    if (facts?.isSymbolicLink()) throw refusal(path);
    return place;
  }
}

/** The nearest folder above that exists, without links. */
async function nearestReal(folder: string): Promise<string> {
  try {
    return await realpath(folder);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    return nearestReal(dirname(folder));
  }
}

const refusal = (path: string) => new Failure('address', `no path of ours: ${path}`);
