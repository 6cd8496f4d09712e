import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { writeList } from '#core/storage/list_file.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { FilePath } from '#platform/contract.ts';
import { storedForms } from './stored_forms.ts';

/**
 * Writes a list that a worker has built to a staging file, and returns its path. Returns null and leaves no file when
 * the job was cancelled or the write failed: a full disk is no reason to go without the list.
 */
export async function storeItems(
  { files, signal }: Pick<JobTools, 'files' | 'signal'>,
  path: FilePath | null,
  kind: CatalogueKind,
  items: readonly unknown[],
) {
  if (path === null || items.length === 0) return null;
  const toJson = storedForms[kind].toJson as (item: unknown) => object;
  const isWritten = await writeList(files, path, items.map(toJson)).then(
    () => true,
    () => false,
  );
  if (isWritten && !signal.aborted) return path;
  // A caller that cancels does not wait for the job, so its own clean-up may have run before the file existed.
  await files.delete(path).catch(() => {
    // The next sweep of the folder removes abandoned staging files.
  });
  return null;
}
