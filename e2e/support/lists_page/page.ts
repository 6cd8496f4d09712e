import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { createWork } from '#core/workers/work.ts';
import { connectPlatform } from '#platform/bridge.ts';
import { measure } from '../measure.ts';
import { createFilms, type Film } from './films.ts';

const platform = await connectPlatform();
const work = createWork(
  platform,
  () => import('./film_jobs.ts'),
  () => new Worker(new URL('./film.worker.ts', import.meta.url), { type: 'module' }),
);
const missingWork = createWork(
  platform,
  () => import('./film_jobs.ts'),
  () => new Worker('missing.js', { type: 'module' }),
);
const folder = new CatalogueFolder(platform.files);
const lists = new CatalogueDiskCache<{ movies: Film; series: Film; channels: Film }>({
  files: platform.files,
  folder,
  cacheManager: { takeLegacyCatalogueList: async () => null },
  work,
});

const listTools = { platform, work, missingWork, folder, lists, createFilms, measure };
export type ListTools = typeof listTools;
declare global {
  var tools: ListTools;
}
globalThis.tools = listTools;
