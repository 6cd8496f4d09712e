import { CacheManager } from '#core/storage/cache_manager.ts';
import { CatalogueFolder } from '#core/storage/catalogue_folder.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface StorageServices {
  readonly catalogueFolder: CatalogueFolder;
  readonly cacheManager: CacheManager;
}
declare module '../services.ts' {
  interface Services extends StorageServices {}
}

export default {
  catalogueFolder: ({ platform }) => new CatalogueFolder(platform.files),
  cacheManager: ({ platform, catalogueFolder, environment }) =>
    new CacheManager({ platform, catalogueFolder, backendOrigin: environment.apiBaseUrl }),
} satisfies Builders<StorageServices>;

export const lifeCycle: LifeCycle = {
  turn: 'last',
  resetForAccount: ({ cacheManager }) => cacheManager.clear(),
};
