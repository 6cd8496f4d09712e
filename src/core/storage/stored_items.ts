import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { isObject } from '../read_values.ts';
import { TimeSlices } from '../time_slices.ts';
import { endingIn, type ListEnding } from './list_ending.ts';
import { DamagedList, readList } from './list_file.ts';
import { type ItemForm, isPacked, PackedReader } from './packed_items.ts';

/** A frame of the first screen is drawn between slices, so shorter slices make start-up a sixth slower. */
const SLICE_MS = 24;

export interface StoredList<Item> {
  items: Item[];
  /** Null for a list of an earlier version. */
  ending: ListEnding | null;
}

/** A list that is being read; null when its file is damaged. */
export interface ListUnderWay<Item> {
  path: FilePath;
  list: Promise<StoredList<Item> | null>;
}

/**
 * Reads on the page's thread in short steps. A list of 50,000 channels is there before a worker has started.
 */
export async function readListHere<Item>(
  files: Files,
  path: FilePath,
  form: ItemForm<Item>,
): Promise<StoredList<Item> | null> {
  const slices = new TimeSlices(SLICE_MS);
  const toItems = itemsReader(form);
  const items: Item[] = [];
  let ending: ListEnding | null = null;
  try {
    for await (const elements of readList(files, path)) {
      for (const item of toItems(elements)) items.push(item);
      ending = endingIn(elements);
      await slices.rest();
    }
    return { items, ending };
  } catch (error) {
    if (error instanceof DamagedList) return null;
    throw error;
  }
}

/** Returns a function that makes items of what a list's file holds, piece by piece. */
export function itemsReader<Item>(form: ItemForm<Item>): (elements: readonly unknown[]) => Item[] {
  const packed = new PackedReader(form);
  // Earlier versions stored each item by itself.
  return (elements) =>
    elements.flatMap((element) => (isPacked(element) ? packed.read(element) : readItem(form, element)));
}

/** What cannot be read is left out: one broken row never costs the whole list. */
function readItem<Item>({ fromJson }: ItemForm<Item>, object: unknown) {
  try {
    const item = isObject(object) ? fromJson(object) : null;
    return item === null ? [] : [item];
  } catch {
    // A form may refuse an object by failing.
    return [];
  }
}
