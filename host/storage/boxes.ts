/*
 * Lets pages open encrypted boxes by name and read and write them. A page first opens a box with
 * its key; the other calls then find it by name in one shared map and fail if it is not there.
 * Closing empties that map and closes the boxes in turn.
 */
import { join } from 'node:path';
import { type BoxCalls, Failure } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import { withFileFailures } from '../files/file_failures.ts';
import type { Folders } from '../folders.ts';
import { openOrSetAside } from './key_file.ts';
import type { SealedBox } from './sealed_box.ts';

interface OpenBox {
  key: Buffer;
  box: Promise<SealedBox>;
}

/** The boxes that are open, shared by all pages. */
export function createBoxes(folders: Folders): Ability<BoxCalls> {
  const boxes = new Map<string, OpenBox>();
  function folderOf(name: string) {
    // The name becomes a folder name, so dots and slashes are refused: "../x" would leave the
    // documents folder.
    if (!/^[\w-]+$/.test(name)) throw new Failure('address', `no name for a box: ${name}`);
    return join(folders.documents, name);
  }
  function open(name: string, key: Buffer) {
    const opened = { key, box: openOrSetAside(folderOf(name), key) };
    // Stored before the opening is done, so a second page that asks meanwhile waits for the same
    // box. A failed opening is removed again, and the next call can retry.
    boxes.set(name, opened);
    opened.box.catch(() => boxes.delete(name));
    return opened;
  }
  async function boxOf(name: string) {
    const opened = boxes.get(name);
    if (!opened) throw new Failure('closed', `the box ${name} is not open`);
    return opened.box;
  }
  return {
    connect: () =>
      withFileFailures<BoxCalls>({
        async boxOpen(name, key) {
          const opened = boxes.get(name) ?? open(name, Buffer.from(key));
          await opened.box;
          // Compared even when the box was open already, since the key then had no part in opening
          // it.
          if (!opened.key.equals(key)) throw new Failure('protocol', 'the box is open with another key');
        },
        boxGet: async (name, key) => (await boxOf(name)).get(key),
        boxPut: async (name, key, value) => (await boxOf(name)).put(key, value),
        boxRemove: async (name, keys) => (await boxOf(name)).remove(...keys),
        boxKeys: async (name) => (await boxOf(name)).keys(),
        boxCompact: async (name) => (await boxOf(name)).compact(),
      }),
    async close() {
      const open = [...boxes.values()];
      // Cleared before the first wait, so calls that arrive during closing fail as closed.
      boxes.clear();
      for (const { box } of open) await (await box).close();
    },
  };
}
