import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { TimeSlices } from '../time_slices.ts';
import { type ItemForm, readStored } from './catalogue_jobs.ts';
import { DamagedList } from './list_file.ts';
import { readPacked } from './packed_list.ts';

/** A frame of the first screen is drawn between slices, so shorter slices make start-up a sixth slower. */
const SLICE_MS = 24;

/** A list that is being read; null when its file is damaged. */
export interface ListUnderWay<Item> {
  path: FilePath;
  items: Promise<Item[] | null>;
}

/** Reads on the page's thread in short steps, which takes half the time of starting a worker and copying from it. */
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
