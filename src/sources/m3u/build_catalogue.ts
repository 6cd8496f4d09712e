import { piecesOf } from '#core/pieces_of.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import type { CatalogueDirectory, CatalogueMeta } from './catalogue_files.ts';
import { CatalogueWriter, type SecondPassHints } from './catalogue_writer.ts';
import { FileWrites } from './file_writes.ts';
import { m3uParse } from './m3u_entries.ts';
import { readPlaylistText } from './playlist_text.ts';

/**
 * What is written leaves, and its answers arrive, only between two tasks. Without such pauses the host and we would work
 * by turns: up to a tenth slower.
 */
const SLICE_MS = 1;

type BuildTools = Pick<JobTools, 'files' | 'signal'>;
export interface BuildRequest extends Pick<CatalogueMeta, 'savedAt' | 'key'> {
  /** The playlist. */
  file: FilePath;
  directory: CatalogueDirectory;
}

/**
 * Makes a catalogue of a playlist, piece by piece. What it leaves behind when it fails is not one.
 * With a `download`, which has to leave the file behind, the first reading does not wait for its end.
 */
export async function buildCatalogue(
  question: BuildRequest,
  { files, signal }: BuildTools,
  download?: AsyncIterable<Uint8Array>,
) {
  const slices = new TimeSlices(SLICE_MS);
  const writes = new FileWrites(files);
  try {
    for (let secondPassHints: SecondPassHints | undefined; ; ) {
      await files.delete(question.directory);
      const writer = new CatalogueWriter(writes, question.directory, secondPassHints);
      const bytes =
        download && !secondPassHints ? download : piecesOf((await files.open(question.file)).body);
      for await (const entries of m3uParse(readPlaylistText(bytes))) {
        if (signal.aborted) throw new Failure('aborted');
        await writer.add(entries);
        await slices.rest();
      }
      const found = writer.secondPassHints();
      const { live, vod, episodes } = writer.counts;
      // An error page, or a provider that has nothing to say just now.
      if (live + vod + episodes === 0) throw new Failure('format', 'no playlist');
      if (!found) return await writer.finish(question);
      secondPassHints = found;
      await writes.ended();
    }
  } finally {
    // Otherwise the last ones would bring back what the caller deletes.
    await writes.ended();
  }
}
