import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { ListWriter } from '#core/storage/list_file.ts';
import { type ItemForm, type PackedItems, PackedReader, packItems } from '#core/storage/packed_items.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { FilePath } from '#platform/contract.ts';
import type { CatalogueItems } from './records.ts';
import { storedForms } from './stored_forms.ts';

/** Returns the received item, or an equal one that is already in memory so that the copy can be freed. */
export type ReuseItem = <Item>(item: Item) => Item;

/**
 * Sends a list that a worker has built to the page, and stores the same pieces in a staging file, which the page ends.
 * Returns its path, or null when there is none: a full disk is no reason to go without the list.
 */
export async function* sendItems<Kind extends CatalogueKind>(
  kind: Kind,
  items: Iterable<CatalogueItems[Kind]>,
  path: FilePath | null,
  { files, signal }: Pick<JobTools, 'files' | 'signal'>,
) {
  let list: ListWriter | null = null;
  let isStored = false;
  try {
    for (const piece of packItems(formOf(kind), items)) {
      yield [piece];
      if (path === null) continue;
      list ??= new ListWriter(files, path);
      await list.add(piece);
    }
    const isWritten = list?.finish({ isOpen: true }).then(
      () => true,
      () => false,
    );
    isStored = (await isWritten) === true && !signal.aborted;
  } finally {
    // A caller that cancels does not wait for the job, so its own clean-up may have
    // run before the file existed.
    if (!isStored) await list?.drop();
  }
  return isStored ? path : null;
}

/** Makes items again of what `sendItems` sends. */
export function receiveItems<Kind extends CatalogueKind>(
  kind: Kind,
  reuseItem: ReuseItem = (item) => item,
): (pieces: readonly PackedItems[]) => CatalogueItems[Kind][] {
  const reader = new PackedReader(formOf(kind));
  return (pieces) => pieces.flatMap((piece) => reader.read(piece)).map(reuseItem);
}

const formOf = <Kind extends CatalogueKind>(kind: Kind) =>
  storedForms[kind] as ItemForm<CatalogueItems[Kind]>;
