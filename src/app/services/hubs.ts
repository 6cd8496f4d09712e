import { CataloguePlatforms, HubStore } from '#features/browse';
import { knownTitle } from '#features/catalogue';
import type { CardItem } from '#features/library';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface HubServices {
  readonly hubs: HubStore<CardItem>;
}
declare module '../services.ts' {
  interface Services extends HubServices {}
}

export default {
  hubs(services) {
    const {
      catalogueMatcher: matcher,
      watchProgress,
      favourites,
      artworkUrls,
      shownTitles,
      playlists,
    } = services;
    const { http, platform, providerWork: work, appLanguage } = services;
    const platformParts = { http, files: platform.files, work };
    return new HubStore({
      matcher,
      rows: services.titleRows,
      platforms: (kind, language) =>
        new CataloguePlatforms(kind, {
          ...platformParts,
          language: () => language ?? appLanguage.code,
          playlistId: () => playlists.activePlaylist?.id ?? '',
        }),
      hasFilmData: () => playlists.hasFilmData,
      language: () => appLanguage.code,
      subscribe(listener) {
        const subscriptions = [playlists, watchProgress, favourites].map((store) =>
          store.subscribe(listener),
        );
        return () => {
          for (const unsubscribe of subscriptions) unsubscribe();
        };
      },
      continueWatching: () => watchProgress.continueWatchingItems,
      favourites: (kind) => (kind === 'series' ? favourites.favouriteSeries : favourites.favouriteFilms),
      artworkUrls,
      learnTitles: (kind, items) =>
        shownTitles.learn(items.map((item) => ({ ...item, kind, posterUrl: item.posterPath }))),
      identifyTitles: (entries) =>
        shownTitles.identify(
          entries.map(({ entry, tmdbId }) => ({
            ...knownTitle(entry, playlists.activePlaylist?.id ?? ''),
            tmdbId,
          })),
        ),
    });
  },
} satisfies Builders<HubServices>;

export const lifeCycle: LifeCycle = {
  tvWarmUp: [
    {
      delayMs: 1000,
      load: ({ hubs, playlists }) => playlists.activePlaylist && hubs.ensureKindIndexed('movie'),
    },
    {
      delayMs: 400,
      load: ({ hubs, playlists }) => playlists.activePlaylist && hubs.ensureKindIndexed('series'),
    },
  ],
  reloadAfter: [{ subjects: ['language'], reload: ({ hubs }) => hubs.refresh() }],
  resetForAccount: ({ hubs }) => hubs.reset(),
};
