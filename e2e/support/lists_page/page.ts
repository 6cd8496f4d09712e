import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import { createWork } from '#core/workers/work.ts';
import { connectPlatform } from '#platform/bridge.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import { storedForms } from '#provider/catalogue/stored_forms.ts';
import { measure } from '../measure.ts';
import { createFilms } from './films.ts';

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
const lists = new CatalogueDiskCache<CatalogueItems>({
  files: platform.files,
  folder: new CatalogueFolder(platform.files),
  cacheManager: { takeLegacyCatalogueList: async () => null },
  work,
  forms: storedForms,
});

const listTools = { platform, work, missingWork, lists, createFilms, measure };
export type ListTools = typeof listTools;
declare global {
  var tools: ListTools;
}
globalThis.tools = listTools;
