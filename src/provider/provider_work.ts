import { createWork, type Work } from '#core/workers/work.ts';
import type { Platform } from '#platform/platform.ts';

export type ProviderWork = Work<typeof import('./provider_jobs.ts')>;

/** The workers of all provider clients, and of the files that hold their lists. */
export const createProviderWork = (
  platform: Pick<Platform, 'http' | 'files' | 'surroundings'>,
): ProviderWork =>
  createWork(
    platform,
    () => import('./provider_jobs.ts'),
    () => new Worker(new URL('./provider.worker.ts', import.meta.url), { type: 'module' }),
  );
