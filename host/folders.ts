import { mkdirSync } from 'node:fs';
import { homedir } from 'node:os';
import { join, resolve } from 'node:path';
import { FOLDERS, type Folder } from '#platform/contract.ts';

/** The folders that pages can use, and `own` for the host's private files. */
export type Folders = Record<Folder | 'own', string>;

/** Returns the user's XDG folders, or subfolders of `data` when that is given. */
export function openFolders(data?: string): Folders {
  const home = (variable: string, usual: string) =>
    join(process.env[variable] || join(homedir(), usual), 'korvello');
  const inData = (name: string) => join(data ? resolve(data) : home('XDG_DATA_HOME', '.local/share'), name);
  const cache = data ? inData('cache') : home('XDG_CACHE_HOME', '.cache');
  const folders: Folders = {
    documents: inData('documents'),
    support: inData('support'),
    cache,
    // Not in the system's folder, where another user could take the name first.
    temporary: join(cache, 'temporary'),
    own: data ? inData('own') : home('XDG_CONFIG_HOME', '.config'),
  };
  for (const name of [...FOLDERS, 'own'] as const) mkdirSync(folders[name], { recursive: true, mode: 0o700 });
  return folders;
}
