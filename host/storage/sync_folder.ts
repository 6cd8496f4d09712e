import { open } from 'node:fs/promises';
import { dirname } from 'node:path';

/** Makes a rename to `path` survive a power cut, which syncing the file alone does not. */
export async function syncFolderOf(path: string) {
  const folder = await open(dirname(path), 'r');
  try {
    await folder.sync();
  } catch (error) {
    // Some file systems cannot sync a folder. The rename itself has succeeded.
    if ((error as NodeJS.ErrnoException).code !== 'EINVAL') throw error;
  } finally {
    await folder.close();
  }
}
