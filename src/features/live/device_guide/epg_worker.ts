import { createWork, type Work } from '#core/workers/work.ts';
import type { Platform } from '#platform/platform.ts';

/**
 * Gives one job a worker of its own and kills that worker when the job ends, is stopped or overruns. Aborting
 * alone would not end a regular expression that runs for ever.
 */
export async function inEpgWorker<Result>(
  platform: Platform,
  { limitMs, signal }: { limitMs: number; signal?: AbortSignal },
  run: (work: Work<typeof import('./device_guide_jobs.ts')>, signal: AbortSignal) => Promise<Result>,
) {
  const work = createWork(
    platform,
    () => import('./device_guide_jobs.ts'),
    () => new Worker(new URL('./device_guide.worker.ts', import.meta.url), { type: 'module' }),
  );
  const stop = new AbortController();
  const abort = () => stop.abort();
  const watchdog = setTimeout(abort, limitMs);
  signal?.addEventListener('abort', abort);
  try {
    return await run(work, stop.signal);
  } finally {
    clearTimeout(watchdog);
    signal?.removeEventListener('abort', abort);
    work.dispose();
  }
}
