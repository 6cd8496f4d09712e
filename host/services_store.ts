import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Folders } from './folders.ts';
import { openWithKeyFile } from './storage/key_file.ts';

/**
 * Opens the encrypted store of the embedded services. A value can be read as soon as it is put, and `put` resolves once
 * it is written. Rejects with 'in-use' when another host has the store open.
 */
export async function openServicesStore(folders: Folders) {
  const box = await openWithKeyFile(join(folders.own, 'services'), join(folders.own, 'services.key'));
  const isAfresh =
    box.keys().length === 0 &&
    readdirSync(folders.own).some((name) => name.startsWith('services.unreadable-'));
  return {
    /** Its predecessor could not be read, and was set aside. */
    isAfresh,
    get(name: string): unknown {
      const value = box.getNow(name);
      return value ? JSON.parse(Buffer.from(value).toString()) : undefined;
    },
    put: (name: string, value: unknown) => box.put(name, Buffer.from(JSON.stringify(value))),
    remove: (...names: string[]) => box.remove(...names),
    keys: () => box.keys(),
    close: () => box.close(),
  };
}
