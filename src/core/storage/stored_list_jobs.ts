import type { FilePath } from '#platform/contract.ts';
import type { JobTools } from '../workers/jobs.ts';
import { DamagedList, readList } from './list_file.ts';

/** Yields what the file of a list holds, mostly `PackedItems`. Returns false when it is damaged. */
export async function* readStoredList({ path }: { path: FilePath }, { files }: JobTools) {
  try {
    yield* readList(files, path);
    return true;
  } catch (error) {
    if (error instanceof DamagedList) return false;
    throw error;
  }
}
