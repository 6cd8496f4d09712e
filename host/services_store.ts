import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Folders } from './folders.ts';
import { openWithKeyFile } from './storage/key_file.ts';
import type { SealedBox } from './storage/sealed_box.ts';

/** In characters. Larger values, such as guides, are read rarely. */
const LONGEST_KEPT = 2000;
/** A profile has up to 20,000 films and episodes that it has watched. With fewer, each save would read them all anew. */
const MOST_KEPT = 25_000;

/**
 * Opens the encrypted store of the embedded services. A value can be read as soon as it is put, and `put`
 * resolves once it is written. Rejects with 'in-use' when another host has the store open.
 */
export async function openServicesStore(folders: Folders) {
  const box = await openWithKeyFile(join(folders.own, 'services'), join(folders.own, 'services.key'));
  const isAfresh =
    box.keys().length === 0 &&
    readdirSync(folders.own).some((name) => name.startsWith('services.unreadable-'));
  return {
    /** Its predecessor could not be read, and was set aside. */
    isAfresh,
    ...storeIn(box),
  };
}

/** The same for programmes, which can be fetched again. */
export const openGuideStore = async ({ cache }: Folders) =>
  storeIn(await openWithKeyFile(join(cache, 'guides'), join(cache, 'guides.key')));

function storeIn(box: SealedBox) {
  /**
   * Values that were read before. The home reads everything that a profile has watched several times: for 500
   * films, this makes its requests take 50 ms in place of 140.
   */
  const texts = new Map<string, string>();
  function read(name: string) {
    const known = texts.get(name);
    if (known !== undefined) return known;
    const value = box.getNow(name);
    if (!value) return null;
    const text = Buffer.from(value).toString();
    if (text.length <= LONGEST_KEPT) texts.set(name, text);
    if (texts.size > MOST_KEPT) texts.delete(texts.keys().next().value!);
    return text;
  }
  async function change(name: string, write: () => Promise<void>) {
    texts.delete(name);
    // If this fails, the former value counts again, but the new one may have been read meanwhile.
    await write().finally(() => texts.delete(name));
  }
  return {
    get(name: string): unknown {
      const text = read(name);
      return text === null ? undefined : JSON.parse(text);
    },
    put: (name: string, value: unknown) =>
      change(name, () => box.put(name, Buffer.from(JSON.stringify(value)))),
    remove: (name: string) => change(name, () => box.remove(name)),
    keys: () => box.keys(),
    close: () => box.close(),
  };
}
