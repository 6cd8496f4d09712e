import { decode, encode, type FileFacts, type FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import type { TimeSlices } from '../time_slices.ts';

/**
 * A list that is needed at start-up has a packed copy beside its file, without field names or repeated values: 50,000
 * channels take 6 MB instead of 17, and start-up takes a third less time. When the copy is missing or doubtful, the
 * original file is read.
 */
export interface PackedForm<Item> {
  /** Increase this when the output format of `pack` changes. */
  version: number;
  pack(items: readonly Item[]): unknown;
  unpack(packed: unknown): Iterable<Item>;
}

const ITEMS_BETWEEN_RESTS = 2000;

export const packedPathOf = (path: FilePath): FilePath => `${path}.packed`;

/** `original` describes the list's file as it was before its items were read. */
export const packList = <Item>(form: PackedForm<Item>, original: FileFacts, items: readonly Item[]) =>
  encode([stampOf(form, original), form.pack(items)]);

/** The items of the list at `path`; null when it has no copy, a damaged one, or that of an earlier list. */
export async function readPacked<Item>(
  files: Files,
  path: FilePath,
  form: PackedForm<Item>,
  slices: TimeSlices,
) {
  try {
    const [original, bytes] = await Promise.all([files.facts(path), files.read(packedPathOf(path))]);
    const [stamp, packed] = decode(bytes) as [string, unknown];
    if (!original || stamp !== stampOf(form, original)) return null;
    const items: Item[] = [];
    for (const item of form.unpack(packed))
      if (items.push(item) % ITEMS_BETWEEN_RESTS === 0) await slices.rest();
    return items;
  } catch {
    // The caller falls back to the original file, which reports any real error.
    return null;
  }
}

const stampOf = ({ version }: { version: number }, { bytes, modifiedAt }: FileFacts) =>
  `${version} ${bytes} ${modifiedAt}`;
