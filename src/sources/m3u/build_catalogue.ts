import type { JobTools } from '../../core/workers/jobs.ts';
import { Failure, type FilePath } from '../../platform/contract.ts';
import type { CatalogueDirectory, M3uCatalogCounts } from './catalogue_files.ts';
import { CatalogueWriter, type SharedNumbers } from './catalogue_writer.ts';
import { m3uParse } from './m3u_entries.ts';
import { readPlaylistText } from './playlist_text.ts';

export interface CatalogueQuestion {
  /** The playlist. */
  file: FilePath;
  directory: CatalogueDirectory;
  savedAt: number;
  key: string;
}

/** Makes a catalogue of a playlist, piece by piece. What it leaves behind when it fails is not one. */
export async function buildCatalogue(
  question: CatalogueQuestion,
  tools: JobTools,
): Promise<M3uCatalogCounts> {
  let shared: SharedNumbers | undefined;
  for (;;) {
    const { files, signal } = tools;
    await files.delete(question.directory);
    const writer = new CatalogueWriter(files, question.directory, shared);
    const { body } = await files.open(question.file);
    for await (const entries of m3uParse(readPlaylistText(body))) {
      if (signal.aborted) throw new Failure('aborted');
      await writer.add(entries);
    }
    const found = writer.sharedNumbers;
    if (!found) {
      const { live, vod, episodes } = writer.counts;
      // An error page, or a provider that has nothing to say just now.
      if (live + vod + episodes === 0) throw new Failure('format', 'no playlist');
      return writer.finish(question);
    }
    shared = found;
  }
}
