import { isLowTierTv } from '#core/device_facts.ts';
import { CatalogueDiskCache } from '#core/storage/catalogue_disk_cache.ts';
import { lowMemoryCatalogueLimit } from '#core/storage/low_memory.ts';
import {
  BackendSource,
  CatalogueLoadGate,
  CatalogueMatcher,
  type CatalogueParts,
  type CatalogueServices,
  CatalogueSources,
  CatalogueStart,
  EpisodeLists,
  EpisodeSeriesMemory,
  FilmDetailSources,
  FilmStore,
  GuideService,
  HiddenCategoriesService,
  HiddenCategoriesStore,
  LiveTvService,
  LiveTvStore,
  M3uSource,
  PortalSource,
  SeriesDetailSources,
  SeriesStore,
  XtreamSource,
} from '#features/catalogue';
import { lastAnnouncedEpisode } from '#features/home';
import { followChoices } from '#features/launcher';
import { followTitles } from '#features/player';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import { storedForms } from '#provider/catalogue/stored_forms.ts';
import type { LifeCycle } from '../life_cycle.ts';
import { onIdChange } from '../on_id_change.ts';
import type { Builders, Services } from '../services.ts';
import { viewerOf } from '../viewer.ts';

interface CatalogueBuilt extends Omit<CatalogueServices, 'providerHealth'> {
  readonly catalogueStart: CatalogueStart;
  /** The dependencies shared by the channel, film and series stores. */
  readonly catalogueParts: CatalogueParts;
  readonly portalSource: PortalSource;
}
declare module '../services.ts' {
  interface Services extends CatalogueBuilt {}
}

const SHOW_STORED = { mode: 'swr' } as const;

const titleParts = ({ catalogueParts, activeProvider, tmdb, shownTitles, playlists }: Services) => ({
  ...catalogueParts,
  tmdb,
  activeProvider,
  identities: shownTitles.identities,
  hasFilmData: () => playlists.hasFilmData,
});

export default {
  portalSource: ({ portal, device, hiddenCategories }) =>
    new PortalSource({
      client: portal,
      hiddenCategories,
      isLowTierTv: isLowTierTv(device),
    }),
  catalogueParts(services) {
    const { platform, playlists, hiddenCategories, cacheManager, device, appLanguage, portalSource } =
      services;
    const { catalogueFolder: folder, providerWork: work, m3u, xtream, http, earlyChannels, texts } = services;
    const itemLimit = lowMemoryCatalogueLimit(device);
    return {
      playlists,
      hiddenCategories,
      cacheManager,
      folder,
      itemLimit,
      work,
      gate: new CatalogueLoadGate(device.isTvDevice),
      disk: new CatalogueDiskCache<CatalogueItems>({
        files: platform.files,
        folder,
        cacheManager,
        work,
        forms: storedForms,
        underWay: earlyChannels,
      }),
      sources: new CatalogueSources(
        services.activeProvider,
        [
          portalSource,
          new M3uSource(m3u, folder, itemLimit, () => texts.t('catalog.otherCategory')),
          new XtreamSource(xtream, folder, itemLimit, async () => {
            const { buildId } = await platform.device.launch();
            return buildId ? `${buildId} ${appLanguage.code}` : null;
          }),
          new BackendSource(http, work, itemLimit),
        ],
        services.providerHealth,
      ),
      uiLanguage: () => appLanguage.code,
    };
  },
  hiddenCategories({ http, platform: { preferences }, profiles, playlists }) {
    const hiddenCategories = new HiddenCategoriesStore({
      service: new HiddenCategoriesService(http),
      preferences,
      currentProfileId: () => http.currentProfileId,
      isPlaylistKnown: () => playlists.isConfirmed,
    });
    onIdChange(
      playlists,
      ({ isConfirmed }) => String(isConfirmed),
      () => void hiddenCategories.loadHiddenCategories(),
    );
    onIdChange(
      profiles,
      ({ active }) => active?.id,
      () => void hiddenCategories.loadHiddenCategories(),
    );
    return hiddenCategories;
  },
  episodeLists(services) {
    const { activeProvider, platform } = services;
    const episodeLists = new EpisodeLists({
      activeProvider,
      files: platform.files,
      dateOf: (seriesId) => services.series.byId(seriesId)?.addedAt ?? null,
      keptNumber: (seriesId) => services.series.keptNumber(seriesId),
      moved: (kept) => services.series.moved(kept),
      lastAnnounced(playlistId, seriesId) {
        const series = services.series.byId(seriesId) ?? { id: seriesId };
        return lastAnnouncedEpisode(platform.preferences, playlistId, services.http.currentProfileId, series);
      },
      watchedIds: () => new Set(services.watchProgress.items.flatMap(({ seriesId }) => seriesId ?? [])),
    });
    activeProvider.subscribe(() => void episodeLists.load());
    return episodeLists;
  },
  episodeSeries: ({ platform }) => new EpisodeSeriesMemory(platform.preferences),
  liveTv(services) {
    const { catalogueParts, platform, http, activeProvider, offers, device, profiles, texts } = services;
    const liveTv = new LiveTvStore({
      ...catalogueParts,
      preferences: platform.preferences,
      service: new LiveTvService(http),
      guideService: new GuideService({ http, activeProvider, offers }),
      isLowTierTv: isLowTierTv(device),
      viewer: () => viewerOf(services),
      onFavouriteNotSaved: () => showErrorToast(services, texts.t('liveTv.favoriteNotSaved')),
    });
    profiles.subscribe(() => liveTv.followViewer());
    return liveTv;
  },
  films(services) {
    const films = new FilmStore({
      ...titleParts(services),
      pager: services.portalSource.pagers.movie,
      detailSources: new FilmDetailSources(services.activeProvider, services.http),
    });
    followTitles(films, services.measuredQualities, services.platform.preferences);
    followChoices(films, services.platform.preferences);
    return films;
  },
  series(services) {
    const { episodeLists, portalSource, http } = services;
    const series = new SeriesStore({
      ...titleParts(services),
      pager: portalSource.pagers.series,
      detailSources: new SeriesDetailSources(episodeLists, http),
    });
    series.followNumbers({
      kept: () => episodeLists.keptNumbers(),
      onMoved: (moved) => episodeLists.follow(moved),
    });
    followTitles(series, services.measuredQualities, services.platform.preferences);
    followChoices(series, services.platform.preferences);
    return series;
  },
  catalogueMatcher: ({ films, series, providerWork, tmdb }) =>
    new CatalogueMatcher(films, series, providerWork, tmdb),
  catalogueStart({ playlists, platform: { preferences }, session, liveTv, films, series, device }) {
    return new CatalogueStart({
      playlists,
      preferences,
      liveTv,
      films,
      series,
      userId: () => session.currentUserId(),
      isSmallDevice: device.performanceTier === 'low',
    });
  },
} satisfies Builders<CatalogueBuilt>;

const reloads: NonNullable<LifeCycle['reloadForProfile']> = [
  ({ liveTv }) => liveTv.loadCategories(SHOW_STORED),
  ({ liveTv }) => liveTv.loadChannels(SHOW_STORED),
  ({ liveTv }) => liveTv.loadFavouriteChannels(),
  ({ films }) => films.loadCategories(SHOW_STORED),
  ({ films }) => films.loadItems(SHOW_STORED),
  ({ series }) => series.loadCategories(SHOW_STORED),
  ({ series }) => series.loadItems(SHOW_STORED),
  // The switch does not wait for TMDB.
  ({ films }) => void Promise.all([films.tmdbLists.loadTrending(), films.tmdbLists.loadTopRated()]),
  ({ series }) => void Promise.all([series.tmdbLists.loadTrending(), series.tmdbLists.loadTopRated()]),
];
const reloadHiddenCategories = ({ hiddenCategories }: Services) =>
  hiddenCategories.loadHiddenCategories({ force: true });

const retryFailedLists = ({ liveTv, films, series }: Services) =>
  Promise.all([liveTv, films, series].map((list) => list.retryFailed()));

export const lifeCycle: LifeCycle = {
  loadAtStart: [
    { step: 'profile', load: ({ liveTv }) => liveTv.loadFavouriteChannels(), isOptional: true },
    {
      step: 'library',
      // A television loads films and series later, in `tvWarmUp`.
      load: ({ catalogueStart, device }) =>
        catalogueStart.loadCatalogue({ withTitles: !device.isTvDevice && device.performanceTier !== 'low' }),
    },
    {
      step: 'library',
      load: ({ cacheManager, playlists }) =>
        cacheManager.purgeInactivePlaylistCatalogues(playlists.activePlaylist!.id),
    },
    { step: 'library', load: ({ films }) => films.tmdbLists.loadTrending(), isOptional: true },
    { step: 'library', load: ({ series }) => series.tmdbLists.loadTrending(), isOptional: true },
  ],
  tvWarmUp: [
    {
      delayMs: 3000,
      load: ({ films, playlists }) => playlists.activePlaylist && films.loadItems(SHOW_STORED),
    },
    {
      delayMs: 3000,
      load: ({ series, playlists }) => playlists.activePlaylist && series.loadItems(SHOW_STORED),
    },
  ],
  // What could not be sent before is sent as well.
  refreshOnReturn: [reloadHiddenCategories, retryFailedLists],
  refreshOld: [reloadHiddenCategories, retryFailedLists],
  refreshWhenStale: {
    live6h: [({ liveTv }) => liveTv.revalidateChannels()],
    catalogue12h: [({ films }) => films.revalidate(), ({ series }) => series.revalidate()],
  },
  reloadForPlaylist: reloads,
  reloadForProfile: reloads,
  reloadAfter: [
    { subjects: ['language'], reload: ({ films }) => void films.tmdbLists.reload() },
    { subjects: ['language'], reload: ({ series }) => void series.tmdbLists.reload() },
    { subjects: ['favouriteChannels'], reload: ({ liveTv }) => liveTv.loadFavouriteChannels() },
    { subjects: ['history'], reload: ({ liveTv }) => liveTv.reloadRecentChannels() },
  ],
  resetForProfile: [
    ({ films }) => films.reset(),
    ({ series }) => series.reset(),
    ({ liveTv }) => liveTv.reset(),
    ({ catalogueStart }) => catalogueStart.forget(),
  ],
  resetForAccount: [
    ({ hiddenCategories }) => hiddenCategories.forgetUser(),
    ({ episodeSeries }) => episodeSeries.forget(),
    ({ episodeLists }) => episodeLists.forget(),
    ({ liveTv }) => liveTv.forgetUser(),
  ],
};
