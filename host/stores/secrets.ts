import { readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { SecretCalls } from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';

/** Secrets in a file that only its owner can read. */
export async function createSecrets(folders: Folders): Promise<Ability<SecretCalls>> {
  const path = join(folders.own, 'secrets.json');
  const values: Record<string, string> = JSON.parse(await readFile(path, 'utf8').catch(() => '{}'));
  async function write() {
    await writeFile(`${path}.new`, JSON.stringify(values), { mode: 0o600, flush: true });
    await rename(`${path}.new`, path);
  }
  return {
    connect: () => ({
      secretRead: async (key) => values[key] ?? null,
      secretWrite(key, text) {
        values[key] = text;
        return write();
      },
      secretDelete(key) {
        delete values[key];
        return write();
      },
    }),
  };
}
