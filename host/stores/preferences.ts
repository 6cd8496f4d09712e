import { readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { PreferenceCalls, PreferenceValue } from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';

/** Small settings in the clear, in one JSON file that is replaced whole. */
export async function createPreferences(folders: Folders): Promise<Ability<PreferenceCalls>> {
  const path = join(folders.own, 'preferences.json');
  const values: Record<string, PreferenceValue> = JSON.parse(await readFile(path, 'utf8').catch(() => '{}'));
  let written: Promise<void> = Promise.resolve();
  return {
    connect: () => ({
      preferencesRead: async () => values,
      preferencesWrite(changes) {
        for (const [key, value] of Object.entries(changes)) {
          if (value === null) delete values[key];
          else values[key] = value;
        }
        written = written.then(async () => {
          await writeFile(`${path}.new`, JSON.stringify(values), { mode: 0o600, flush: true });
          await rename(`${path}.new`, path);
        });
        return written;
      },
    }),
    close: () => written,
  };
}
