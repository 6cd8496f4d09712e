import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { PageFunctions, PreferenceCalls, PreferenceValue } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { withFileFailures } from '../files/file_failures.ts';
import type { Folders } from '../folders.ts';
import { JoinedWrites } from './joined_writes.ts';
import { syncFolderOf } from './sync_folder.ts';

/**
 * Small unencrypted settings in one JSON file that is replaced whole. The previous
 * version is kept as a backup.
 */
export async function createPreferences(folders: Folders): Promise<Ability<PreferenceCalls>> {
  const path = join(folders.own, 'preferences.json');
  const lastPath = `${path}.last`;
  let values = await readValues(path);
  if (!values) {
    // Otherwise the next write would put the damaged file in the place of the good one.
    await rm(path, { force: true });
    values = (await readValues(lastPath)) ?? new Map();
  }
  const known = values;
  const writes = new JoinedWrites(async () => {
    await writeFile(`${path}.new`, JSON.stringify(Object.fromEntries(known)), { mode: 0o600, flush: true });
    await rename(path, lastPath).catch(orMissing);
    await rename(`${path}.new`, path);
    await syncFolderOf(path);
  });
  const pages = new Set<PageFunctions>();
  return {
    connect({ page, gone }) {
      pages.add(page);
      gone.addEventListener('abort', () => pages.delete(page), { once: true });
      return withFileFailures<PreferenceCalls>({
        preferencesRead: async () => [...known],
        preferencesWrite(changes) {
          for (const [key, value] of changes) {
            if (value === null) known.delete(key);
            else known.set(key, value);
          }
          for (const other of pages) other.preferencesChanged(changes, other === page);
          return writes.request();
        },
      });
    },
    close: () => writes.idle(),
  };
}

/** Null when the file is missing or damaged. */
async function readValues(path: string) {
  const text = await readFile(path, 'utf8').catch(orMissing);
  try {
    const values: unknown = JSON.parse(text ?? '');
    const isObject = typeof values === 'object' && values !== null && !Array.isArray(values);
    return isObject ? new Map(Object.entries(values).filter(isPreference)) : null;
  } catch {
    return null; // cut off, or full of zeros
  }
}

function isPreference(entry: [string, unknown]): entry is [string, PreferenceValue] {
  const [, value] = entry;
  return Array.isArray(value)
    ? value.every((text) => typeof text === 'string')
    : ['string', 'number', 'boolean'].includes(typeof value);
}

function orMissing(error: NodeJS.ErrnoException) {
  if (error.code !== 'ENOENT') throw error;
}
