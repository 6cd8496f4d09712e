import type { JobTools } from '../../core/workers/jobs.ts';
import { Failure, type FilePath } from '../../platform/contract.ts';
import type { CatalogueDirectory, M3uCatalogCounts } from './catalogue_files.ts';
import { CatalogueWriter, type SharedNumbers } from './catalogue_writer.ts';
import { m3uParse } from './m3u_entries.ts';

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
    for await (const entries of m3uParse(textOf(question.file, tools))) await writer.add(entries);
    const found = writer.sharedNumbers;
    if (!found) {
      const { live, vod, episodes } = writer.counts;
      // An error page, or a provider that has nothing to say just now.
      if (live + vod + episodes === 0) throw new Failure('format', 'no playlist');
      signal.throwIfAborted();
      return writer.finish(question);
    }
    shared = {
      live: new Set([...(shared?.live ?? []), ...found.live]),
      onDemand: new Set([...(shared?.onDemand ?? []), ...found.onDemand]),
    };
  }
}

/** Much longer ones outlive the quick part of garbage collection, which doubles the time. */
const PIECE_BYTES = 2 ** 16;

async function* textOf(file: FilePath, { files, signal }: JobTools) {
  const { body } = await files.open(file);
  const decoder = new TextDecoder();
  const reader = body.getReader();
  try {
    for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
      if (signal.aborted) throw new Failure('aborted');
      for (let at = 0; at < piece.value.length; at += PIECE_BYTES)
        yield decoder.decode(piece.value.subarray(at, at + PIECE_BYTES), { stream: true });
    }
    yield decoder.decode();
  } finally {
    await reader.cancel();
  }
}
