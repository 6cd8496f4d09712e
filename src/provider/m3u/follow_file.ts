import { piecesOf } from '#core/pieces_of.ts';
import { toFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { type CatalogueDirectory, catalogueFiles } from './catalogue_files.ts';

const PAUSE_MS = 50;

/** Yields a file of a catalogue while another worker writes it. */
export async function* followFile(
  directory: CatalogueDirectory,
  path: FilePath,
  { files, signal }: Pick<JobTools, 'files' | 'signal'>,
) {
  for (let from = 0, isWhole = false; !isWhole; ) {
    if (signal.aborted) throw new Failure('aborted');
    isWhole = (await files.facts(catalogueFiles(directory).meta)) !== null;
    const file = await files.open(path, from).catch((error) => {
      if (from > 0 || isWhole || toFailure(error).code !== 'no-file') throw error;
      return null; // nothing has been written yet
    });
    if (file)
      for await (const piece of piecesOf(file.body)) {
        from += piece.length;
        yield piece;
      }
    if (!isWhole) await pause(PAUSE_MS);
  }
}
