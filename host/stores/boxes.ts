import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { type BoxCalls, Failure } from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';
import { SealedBox } from './sealed_box.ts';

/** The boxes that are open, shared by all pages. */
export function createBoxes(folders: Folders): Ability<BoxCalls> {
  const boxes = new Map<string, SealedBox>();
  const folderOf = (name: string) => join(folders.documents, name.replace(/[^\w-]/g, '_'));
  const boxOf = (name: string) => {
    const box = boxes.get(name);
    if (!box) throw new Failure('closed');
    return box;
  };
  return {
    connect: () => ({
      async boxOpen(name, key) {
        if (!boxes.has(name)) boxes.set(name, new SealedBox(folderOf(name), Buffer.from(key)));
      },
      boxGet: async (name, key) => boxOf(name).get(key),
      boxPut: (name, key, value) => boxOf(name).put(key, value),
      boxRemove: async (name, keys) => void (await Promise.all(keys.map((key) => boxOf(name).remove(key)))),
      boxKeys: async (name) => boxOf(name).keys(),
      boxCompact: async () => {
        // The store reuses freed pages by itself.
      },
      async boxDestroy(name) {
        await boxes.get(name)?.close();
        boxes.delete(name);
        await rm(folderOf(name), { recursive: true, force: true });
      },
    }),
    close: async () => void (await Promise.all([...boxes.values()].map((box) => box.close()))),
  };
}
