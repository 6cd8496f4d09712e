/*
 * Gives createWork two lazy ways to the same search jobs: a direct import and a module worker.
 */
import { createWork } from '#core/workers/work.ts';
import type { Platform } from '#platform/platform.ts';

export type SearchWork = ReturnType<typeof createSearchWork>;

export const createSearchWork = (platform: Platform) =>
  createWork(
    platform,
    () => import('./search_jobs.ts'),
    () => new Worker(new URL('./search.worker.ts', import.meta.url), { type: 'module' }),
  );
