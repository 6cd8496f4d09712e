import { TimeSlices } from '#core/time_slices.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure } from '#platform/contract.ts';
import { ListEncoding } from '#text/m3u/list_encoding.ts';
import { m3uParse } from '#text/m3u/m3u_entries.ts';
import { readPlaylistText } from '#text/m3u/playlist_text.ts';
import { type PlaylistSize, replacesPlaylist, type ShorterSize } from '#text/provider_answer.ts';
import {
  type CatalogueDirectory,
  type CatalogueMeta,
  type M3uCatalogueCounts,
  secondPassOf,
} from './catalogue_files.ts';
import { CatalogueWriter, type SecondPassHints } from './catalogue_writer.ts';
import type { M3uDownload } from './download.ts';
import { FileWrites } from './file_writes.ts';

/**
 * Writes are sent, and confirmed, only between tasks. Without these pauses the worker and the host would take
 * turns, which is up to 10% slower.
 */
const SLICE_MS = 1;

type BuildTools = Pick<JobTools, 'files' | 'signal'>;
export interface BuildRequest extends Pick<CatalogueMeta, 'savedAt' | 'key'> {
  directory: CatalogueDirectory;
  known?: KnownPlaylist | null;
}

/** The catalogue that another one is to replace. */
export interface KnownPlaylist {
  directory: CatalogueDirectory;
  size: PlaylistSize;
  /** The latest answer that was much shorter, if there was one. */
  shorter: ShorterSize | null;
}

/** The provider has probably sent only a part of the playlist. */
export class ShorterPlaylist extends Failure {
  constructor(readonly size: PlaylistSize) {
    super('reset', 'the playlist breaks off');
  }
}

export interface BuiltCatalogue {
  directory: CatalogueDirectory;
  counts: M3uCatalogueCounts;
}

/**
 * Builds a catalogue from a playlist in chunks. A failed build leaves no valid catalogue. `open` is called
 * once more when a second pass is needed.
 */
export async function buildCatalogue(
  question: BuildRequest,
  { files, signal }: BuildTools,
  open: (isAgain: boolean) => Promise<M3uDownload>,
): Promise<BuiltCatalogue> {
  const encoding = new ListEncoding();
  const slices = new TimeSlices(SLICE_MS);
  const writes = new FileWrites(files);
  let { directory } = question;
  try {
    for (let secondPassHints: SecondPassHints | undefined; ; ) {
      const { contentType = '', isWhole, pieces } = await open(secondPassHints !== undefined);
      encoding.contentType = contentType;
      await files.delete(directory);
      const writer = new CatalogueWriter(writes, directory, encoding, secondPassHints);
      const batches = m3uParse(readPlaylistText(pieces, encoding));
      let batch = await batches.next();
      for (; !batch.done; batch = await batches.next()) {
        if (signal.aborted) throw new Failure('aborted');
        await writer.add(batch.value);
        await slices.rest();
      }
      const found = writer.secondPassHints();
      const { live, vod, episodes } = writer.counts;
      // The provider sent an error page or an empty list.
      if (live + vod + episodes === 0) throw new Failure('format', 'no playlist');
      if (!found) {
        const end = isWhole ? 'whole' : batch.value;
        const size = { ...writer.counts, end };
        const { known, savedAt } = question;
        if (known && !replacesPlaylist(known.size, size, known.shorter, savedAt))
          throw new ShorterPlaylist(size);
        return { directory, counts: await writer.finish({ ...question, end }) };
      }
      secondPassHints = found;
      await writes.ended();
      await files.delete(directory);
      directory = secondPassOf(directory);
    }
  } finally {
    // Pending writes would otherwise recreate the folder that the caller deletes.
    await writes.ended();
  }
}
