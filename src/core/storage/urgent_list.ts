import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { TimeSlices } from '../time_slices.ts';
import { type ItemForm, readStored } from './catalogue_jobs.ts';
import { DamagedList } from './list_file.ts';
import { readPacked } from './packed_list.ts';

/** The first screen is drawn meanwhile, and each of its frames comes between: in shorter steps a start takes a sixth longer. */
const SLICE_MS = 24;

/** A list that is being read; null when its file is damaged. */
export interface ListUnderWay<Item> {
  path: FilePath;
  items: Promise<Item[] | null>;
}

/** In the page, in short steps: with no worker to start and nothing to send, a list is there in half the time. */
export async function readListHere<Item>(files: Files, path: FilePath, form: ItemForm<Item>) {
  const slices = new TimeSlices(SLICE_MS);
  const packed = form.packed && (await readPacked(files, path, form.packed, slices));
  if (packed) return packed;
  const items: Item[] = [];
  try {
    for await (const piece of readStored(files, path, form)) {
      for (const item of piece) items.push(item);
      await slices.rest();
    }
    return items;
  } catch (error) {
    if (error instanceof DamagedList) return null;
    throw error;
  }
}
