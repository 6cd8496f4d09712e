import type { CatalogKind } from '#core/storage/catalogue_keys.ts';
import { writeList } from '#core/storage/list_file.ts';
import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { storedForms } from './stored_forms.ts';

/**
 * For workers that have made a list: writes it where the page wants to keep it, and answers the path when it lies
 * there. A full disk is no reason to go without the list.
 */
export async function storeItems(
  files: Files,
  path: FilePath | null,
  kind: CatalogKind,
  items: readonly unknown[],
) {
  if (path === null || items.length === 0) return null;
  const toJson = storedForms[kind].toJson as (item: unknown) => object;
  return writeList(files, path, items.map(toJson)).then(
    () => path,
    () => null,
  );
}
