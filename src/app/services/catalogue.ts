import { CatalogDiskCache } from '../../core/storage/catalog_disk_cache.ts';
import { lowMemoryCatalogLimit } from '../../core/storage/low_memory.ts';
import {
  BackendSource,
  CatalogLoadGate,
  type CatalogueParts,
  type CatalogueServices,
  CatalogueSources,
  HiddenCategoriesProvider,
  LiveTvProvider,
  SeriesProvider,
  VodProvider,
  XtreamSource,
} from '../../features/catalogue/index.ts';
import type { CatalogueItems } from '../../sources/catalogue/records.ts';
import type { Builders } from '../services.ts';

interface CatalogueBuilt extends CatalogueServices {
  /** What the three providers share. */
  readonly catalogueParts: CatalogueParts;
}
declare module '../services.ts' {
  interface Services extends CatalogueBuilt {}
}

export default {
  catalogueParts(services) {
    const { platform, playlists, hiddenCategories, cacheManager, device } = services;
    const { catalogueFolder: folder, sourceWork: work, xtream, http } = services;
    const itemLimit = lowMemoryCatalogLimit(device);
    return {
      ...{ playlists, hiddenCategories, cacheManager, folder, itemLimit },
      gate: new CatalogLoadGate(device.isTvDevice),
      disk: new CatalogDiskCache<CatalogueItems>({ files: platform.files, folder, cacheManager, work }),
      sources: new CatalogueSources([
        new XtreamSource(xtream, folder, itemLimit),
        new BackendSource(http, work, itemLimit),
      ]),
    };
  },
  hiddenCategories: () => new HiddenCategoriesProvider(),
  liveTv({ catalogueParts, platform: { preferences }, userState }) {
    const liveTv = new LiveTvProvider({ ...catalogueParts, preferences });
    userState.onReset('liveTv', () => liveTv.resetLiveTvProvider());
    return liveTv;
  },
  films({ catalogueParts, userState }) {
    const films = new VodProvider(catalogueParts);
    userState.onReset('films', () => films.resetVodProvider());
    return films;
  },
  series({ catalogueParts, userState }) {
    const series = new SeriesProvider(catalogueParts);
    userState.onReset('series', () => series.resetSeriesProvider());
    return series;
  },
} satisfies Builders<CatalogueBuilt>;
