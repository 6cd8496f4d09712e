import { randomBytes } from 'node:crypto';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Folders } from './folders.ts';
import { SealedBox } from './stores/sealed_box.ts';

/** What the embedded services keep, sealed like our own box. */
export async function openServicesStore(folders: Folders) {
  const keyPath = join(folders.own, 'services.key');
  const key = await readFile(keyPath).catch(async () => {
    const fresh = randomBytes(32);
    await writeFile(keyPath, fresh, { mode: 0o600 });
    return fresh;
  });
  const box = new SealedBox(join(folders.own, 'services'), key);
  return {
    get(name: string): unknown {
      const value = box.get(name);
      return value ? JSON.parse(value.toString()) : undefined;
    },
    put: (name: string, value: unknown) => box.put(name, Buffer.from(JSON.stringify(value))),
    remove: (name: string) => box.remove(name),
    keys: () => box.keys(),
    close: () => box.close(),
  };
}
