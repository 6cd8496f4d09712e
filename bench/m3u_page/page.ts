/*
 * Connects the page to the platform and puts the tools of the benchmark on `globalThis`, where its
 * `evaluate` calls find them. `work` knows just the benchmark's jobs, while the catalogue gets the
 * provider's own.
 */
import { createWork } from '#core/workers/work.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { DeviceM3uCatalogue } from '#provider/m3u/device_m3u_catalogue.ts';
import { createProviderWork } from '#provider/provider_work.ts';
import { measure } from '../../e2e/support/measure.ts';

const platform = await connectPlatform();
const work = createWork(
  platform,
  () => import('./build_jobs.ts'),
  () => new Worker(new URL('./build.worker.ts', import.meta.url), { type: 'module' }),
);
const catalogue = new DeviceM3uCatalogue({
  platform,
  work: createProviderWork(platform),
  performanceTier: 'high',
});

const m3uTools = { platform, work, catalogue, measure };
declare global {
  var m3u: typeof m3uTools;
}
// Comes last, after the connection is awaited, so whoever finds `m3u` finds its tools ready.
globalThis.m3u = m3uTools;
