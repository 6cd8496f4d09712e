import { isLowTierTv } from '#core/device_facts.ts';
import { CatalogDiskCache } from '#core/storage/catalog_disk_cache.ts';
import { lowMemoryCatalogLimit } from '#core/storage/low_memory.ts';
import {
  BackendSource,
  CatalogLoadGate,
  type CatalogueParts,
  type CatalogueServices,
  CatalogueSources,
  CatalogueStart,
  EpisodeSeriesMemory,
  FilmDetailSources,
  GuideService,
  HiddenCategoriesProvider,
  HiddenCategoriesService,
  LiveTvProvider,
  LiveTvService,
  type LoadOptions,
  M3uSource,
  PortalSource,
  SeriesProvider,
  VodProvider,
  XtreamSource,
} from '#features/catalogue';
import type { PlaylistContent } from '#features/playlists';
import type { CatalogueItems } from '#sources/catalogue/records.ts';
import { storedForms } from '#sources/catalogue/stored_forms.ts';
import { XtreamServerClock } from '#sources/xtream/server_clock.ts';
import type { Builders } from '../services.ts';

interface CatalogueBuilt extends CatalogueServices {
  readonly catalogueStart: CatalogueStart;
  /** What the three providers share. */
  readonly catalogueParts: CatalogueParts;
  readonly portalSource: PortalSource;
}
declare module '../services.ts' {
  interface Services extends CatalogueBuilt {}
}

const SHOW_STORED = { mode: 'swr' } as const;
const ANEW = { mode: 'forceFresh' } as const;

export default {
  portalSource: ({ portal, device }) =>
    new PortalSource({ portal, isLowTierTv: isLowTierTv(device), itemLimit: lowMemoryCatalogLimit(device) }),
  catalogueParts(services) {
    const { platform, playlists, hiddenCategories, cacheManager, device, texts, portalSource } = services;
    const { catalogueFolder: folder, sourceWork: work, m3u, xtream, http, earlyChannels } = services;
    const itemLimit = lowMemoryCatalogLimit(device);
    return {
      playlists,
      hiddenCategories,
      cacheManager,
      folder,
      itemLimit,
      work,
      gate: new CatalogLoadGate(device.isTvDevice),
      disk: new CatalogDiskCache<CatalogueItems>({
        files: platform.files,
        folder,
        cacheManager,
        work,
        forms: storedForms,
        underWay: earlyChannels,
      }),
      sources: new CatalogueSources([
        portalSource,
        new M3uSource(m3u, folder, itemLimit),
        new XtreamSource(xtream, folder, itemLimit),
        new BackendSource(http, work, itemLimit),
      ]),
      uiLanguage: () => texts.language,
    };
  },
  hiddenCategories({ http, platform: { preferences }, profiles, userState }) {
    const hiddenCategories = new HiddenCategoriesProvider({
      service: new HiddenCategoriesService(http),
      preferences,
      currentProfileId: () => http.currentProfileId,
    });
    profiles.subscribe(() => void hiddenCategories.loadHiddenCategories());
    userState.onReset('settings', () => hiddenCategories.forgetUser());
    return hiddenCategories;
  },
  episodeSeries({ platform, userState }) {
    const episodeSeries = new EpisodeSeriesMemory(platform.preferences);
    userState.onReset('settings', () => episodeSeries.forget());
    return episodeSeries;
  },
  liveTv(services) {
    const { catalogueParts, platform, userState, playlistSwitcher, http, xtream, session, device, profiles } =
      services;
    const { refreshActivity } = services;
    const liveTv = new LiveTvProvider({
      ...catalogueParts,
      preferences: platform.preferences,
      service: new LiveTvService(http),
      guideService: new GuideService({ http, xtream, clock: new XtreamServerClock(xtream) }),
      isLowTierTv: isLowTierTv(device),
      viewer: () => ({ userId: session.currentUserId(), profileId: http.currentProfileId }),
      yesterdayText: () => services.texts.t('liveTv.guideYesterday'),
    });
    profiles.subscribe(() => liveTv.followViewer());
    userState.onReset('liveTv', () => liveTv.resetLiveTvProvider());
    userState.onReset('settings', () => liveTv.forgetUser());
    refreshActivity.onStale('live6h', () => liveTv.revalidateChannels());
    const content = contentOf(
      liveTv,
      'channels',
      () => liveTv.resetLiveTvProvider(),
      (options) => liveTv.loadChannels(options),
    );
    const loadFavorites = () => liveTv.loadFavoriteChannels();
    playlistSwitcher.addContent({
      ...content,
      reloads: { ...content.reloads, 'channels.loadFavorites': loadFavorites },
    });
    return liveTv;
  },
  films(services) {
    const { catalogueParts, portalSource, userState, playlistSwitcher, refreshActivity } = services;
    const { portal, m3u, xtream, http } = services;
    const { pagers } = portalSource;
    const hasPages = () => portalSource.isInUse;
    const detailSources = new FilmDetailSources({ portal, m3u, xtream }, http);
    const films = new VodProvider({ ...catalogueParts, pager: pagers.movies, hasPages, detailSources });
    userState.onReset('films', () => films.resetVodProvider());
    refreshActivity.onStale('catalog12h', () => films.revalidateMovies());
    playlistSwitcher.addContent(
      contentOf(
        films,
        'movies',
        () => films.resetVodProvider(),
        (options) => films.loadMovies(options),
      ),
    );
    return films;
  },
  series({ catalogueParts, portalSource, userState, playlistSwitcher, refreshActivity }) {
    const { pagers } = portalSource;
    const hasPages = () => portalSource.isInUse;
    const series = new SeriesProvider({ ...catalogueParts, pager: pagers.series, hasPages });
    userState.onReset('series', () => series.resetSeriesProvider());
    refreshActivity.onStale('catalog12h', () => series.revalidateSeries());
    playlistSwitcher.addContent(
      contentOf(
        series,
        'series',
        () => series.resetSeriesProvider(),
        (options) => series.loadSeries(options),
      ),
    );
    return series;
  },
  catalogueStart({
    playlists,
    platform: { preferences },
    session,
    liveTv,
    films,
    series,
    userState,
    device,
  }) {
    const catalogueStart = new CatalogueStart({
      playlists,
      preferences,
      liveTv,
      films,
      series,
      userId: () => session.currentUserId(),
      isSmallDevice: device.performanceTier === 'low',
    });
    userState.onReset('films', () => catalogueStart.forget());
    return catalogueStart;
  },
} satisfies Builders<CatalogueBuilt>;

/** How one of the providers follows a switch to another playlist. */
const contentOf = (
  provider: LiveTvProvider | VodProvider | SeriesProvider,
  kind: keyof CatalogueItems,
  reset: () => void,
  loadItems: (options: LoadOptions) => Promise<unknown>,
): PlaylistContent => ({
  reset(playlistId) {
    provider.bindPlaylist(playlistId);
    reset();
  },
  reloads: {
    [`${kind}.loadCategories`]: () => provider.loadCategories(SHOW_STORED),
    [`${kind}.loadItems`]: () => loadItems(SHOW_STORED),
  },
  refreshes: [() => provider.loadCategories(ANEW), () => loadItems(ANEW)],
  takeCategories: (playlistId, { [kind]: categories }) =>
    categories && provider.seedCategories(categories, playlistId),
});
