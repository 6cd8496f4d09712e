/*
 * Holds two jobs that work on the same stored playlist and return their own time in milliseconds.
 * One streams the file in pieces into a catalogue, the other reads it at once and splits it into
 * lines.
 */
import { piecesOf } from '#core/pieces_of.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import type { FilePath } from '#platform/contract.ts';
import { buildCatalogue } from '#provider/m3u/build_catalogue.ts';

/** Both in the same worker, so that nothing but the work itself differs. */
export async function build({ file }: { file: FilePath }, tools: JobTools) {
  const start = performance.now();
  const open = async () => ({ isWhole: true, pieces: piecesOf((await tools.files.open(file)).body) });
  await buildCatalogue({ directory: 'cache/measured', savedAt: 0, key: '' }, tools, open);
  return performance.now() - start;
}

export async function readAndSplit({ file }: { file: FilePath }, { files }: JobTools) {
  const start = performance.now();
  const lines = new TextDecoder().decode(await files.read(file)).split('\n');
  // Even an empty file gives one line, so the time is what comes back.
  return lines.length > 0 ? performance.now() - start : 0;
}
