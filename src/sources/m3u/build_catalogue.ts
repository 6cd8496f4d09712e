import type { JobTools } from '../../core/workers/jobs.ts';
import { Failure, type FilePath } from '../../platform/contract.ts';
import type { CatalogueDirectory, CatalogueMeta } from './catalogue_files.ts';
import { CatalogueWriter, type Hindsight } from './catalogue_writer.ts';
import { FileWrites } from './file_writes.ts';
import { m3uParse } from './m3u_entries.ts';
import { readPlaylistText } from './playlist_text.ts';

type BuildTools = Pick<JobTools, 'files' | 'signal'>;
export interface BuildQuestion extends Pick<CatalogueMeta, 'savedAt' | 'key'> {
  /** The playlist. */
  file: FilePath;
  directory: CatalogueDirectory;
}

/** Makes a catalogue of a playlist, piece by piece. What it leaves behind when it fails is not one. */
export async function buildCatalogue(question: BuildQuestion, { files, signal }: BuildTools) {
  const writes = new FileWrites(files);
  try {
    for (let hindsight: Hindsight | undefined; ; ) {
      await files.delete(question.directory);
      const writer = new CatalogueWriter(writes, question.directory, hindsight);
      const { body } = await files.open(question.file);
      for await (const entries of m3uParse(readPlaylistText(body))) {
        if (signal.aborted) throw new Failure('aborted');
        await writer.add(entries);
      }
      const found = writer.hindsight;
      const { live, vod, episodes } = writer.counts;
      // An error page, or a provider that has nothing to say just now.
      if (live + vod + episodes === 0) throw new Failure('format', 'no playlist');
      if (!found) return await writer.finish(question);
      hindsight = found;
      await writes.ended();
    }
  } finally {
    // Otherwise the last ones would bring back what the caller deletes.
    await writes.ended();
  }
}
