import { onTestFinished } from 'vitest';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { CatalogueMatcher, type FilmStore, type SeriesStore } from '#features/catalogue';
import type { TmdbNames } from '#features/metadata';
import type { ProviderWork } from '#provider/provider_work.ts';
import { FilmRows } from '../data/film_rows.ts';
import { SeriesRows } from '../data/series_rows.ts';
import { CataloguePlatforms, type CataloguePlatformsParts } from '../hub_data/catalogue_platforms.ts';
import type { HubProgress } from '../hub_data/hub.ts';
import { HubStore, type HubStoreParts } from '../hub_data/hub_store.ts';

type Http = CataloguePlatformsParts['http'];

/** The platform catalogue of films. It is kept in no file. */
export const createPlatforms = (http: Http, work: Pick<ProviderWork, 'run'>, language = 'en') =>
  new CataloguePlatforms('movie', {
    http,
    files: {
      facts: async () => null,
      write: async () => {},
      read: async () => new Uint8Array(),
      list: async () => [],
      delete: async () => {},
    },
    work,
    language: () => language,
    playlistId: () => 'p1',
  });

const SILENT: Http = { get: () => new Promise(() => {}) };

interface TestHubs extends Partial<HubStoreParts<HubProgress>> {
  films: FilmStore;
  series: SeriesStore;
  work: Pick<ProviderWork, 'run'>;
  /** What a film is called in other languages. */
  names?: TmdbNames | undefined;
}

/** The hubs of these lists, for a viewer who has seen nothing and likes nothing. */
export function createHubs({ films, series, work, names, ...parts }: TestHubs) {
  const hubs = new HubStore<HubProgress>({
    rows: { films: new FilmRows(films), series: new SeriesRows(series) },
    matcher: new CatalogueMatcher(films, series, work, {
      fetchNames: async () => names ?? null,
      findCastByName: async () => null,
    }),
    platforms: () => createPlatforms(SILENT, work),
    hasFilmData: () => true,
    language: () => 'en',
    subscribe: new ChangeNotifier().subscribe,
    continueWatching: () => [],
    favourites: () => [],
    artworkUrls: { tmdb: (path, size) => (path ? `${size}${path}` : null) },
    learnTitles() {},
    identifyTitles() {},
    ...parts,
  });
  onTestFinished(() => hubs.dispose());
  return hubs;
}
