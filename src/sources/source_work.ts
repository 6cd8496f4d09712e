import { createWork, type Work } from '#core/workers/work.ts';
import type { Platform } from '#platform/platform.ts';

export type SourceWork = Work<typeof import('./source_jobs.ts')>;

/** The workers of all provider clients, and of the files that hold their lists. */
export const createSourceWork = (platform: Pick<Platform, 'http' | 'files' | 'surroundings'>): SourceWork =>
  createWork(
    platform,
    () => import('./source_jobs.ts'),
    () => new Worker(new URL('./sources.worker.ts', import.meta.url), { type: 'module' }),
  );
