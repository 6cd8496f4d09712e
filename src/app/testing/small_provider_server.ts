import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface ProviderFilm {
  id: number;
  name: string;
  tmdb?: number;
  /** The TMDB id that only the details give. */
  detailTmdb?: number;
  seconds?: number;
  rating?: number;
  /** In seconds since 1970. */
  added?: string;
  stream_icon?: string;
  category_id?: string;
  /** The extension in the provider's list, where it differs from the real one. */
  listedAs?: string;
}
/** An episode's id is the series id followed by its season and number: 2031 is S3 E1 of series 20. */
export interface ProviderSeries extends ProviderFilm {
  seasons: number[];
  specialsName?: string;
  releaseDate?: string;
  /** The answer's list of episodes, for a shape of its own. */
  episodes?: unknown;
}

/**
 * An Xtream server whose titles a test can renumber. It serves only mkv. A test that uses `listedAs` needs an
 * answer to the probe for the right extension within 2.5 seconds, which a busy machine may not give.
 */
export async function serveSmallProvider(titles: {
  films?: ProviderFilm[];
  series?: ProviderSeries[];
  filmCategories?: { category_id: string; category_name: string }[];
  /** Streams are redirected to this address, for a test with a real player. */
  videoUrl?: string;
}) {
  const provider = {
    films: [] as ProviderFilm[],
    series: [] as ProviderSeries[],
    ...titles,
    /** The file names of all stream requests. */
    streamRequests: [] as string[],
    /** The actions of all requests for whole lists. */
    listRequests: [] as string[],
    playlist: { name: 'Small', type: 'XTREAM' as const, url: '', username: 'u', password: 'p' },
  };
  const episodesOf = ({ id, seasons }: ProviderSeries) =>
    seasons.map((season) => [
      season,
      [1, 2].map((n) => ({
        id: `${id}${season}${n}`,
        episode_num: n,
        season,
        title: `Part ${n}`,
        container_extension: 'mkv',
      })),
    ]);
  const actions: Record<string, (query: URLSearchParams) => unknown> = {
    get_live_streams: () => [{ stream_id: 900, name: 'News' }],
    get_vod_categories: () => titles.filmCategories ?? [],
    get_vod_streams: () =>
      provider.films.map(({ id, listedAs = 'mkv', ...film }) => ({
        ...film,
        stream_id: id,
        container_extension: listedAs,
      })),
    get_series: () =>
      provider.series.map(({ id, name, tmdb, releaseDate }) => ({ series_id: id, name, tmdb, releaseDate })),
    get_vod_info(query) {
      const film = provider.films.find(({ id }) => id === Number(query.get('vod_id')));
      return film
        ? {
            info: { tmdb_id: film.tmdb ?? film.detailTmdb, duration_secs: film.seconds },
            movie_data: { stream_id: film.id, name: film.name },
          }
        : {};
    },
    get_series_info(query) {
      const series = provider.series.find(({ id }) => id === Number(query.get('series_id')));
      return series
        ? {
            info: { name: series.name, tmdb: series.tmdb },
            seasons: series.specialsName ? [{ season_number: 0, name: series.specialsName }] : [],
            episodes: series.episodes ?? Object.fromEntries(episodesOf(series)),
          }
        : {};
    },
  };
  const server = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://provider');
    if (pathname !== '/player_api.php') {
      provider.streamRequests.push(pathname.split('/').at(-1)!);
      if (titles.videoUrl) return response.writeHead(302, { location: titles.videoUrl }).end();
      return response.writeHead(pathname.endsWith('.mkv') ? 200 : 404).end('video');
    }
    const action = searchParams.get('action');
    if (action && !action.endsWith('_info')) provider.listRequests.push(action);
    const account = { user_info: { auth: 1, status: 'Active' }, server_info: {} };
    response.end(JSON.stringify(action ? (actions[action]?.(searchParams) ?? []) : account));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const close = () => {
    server.closeAllConnections();
    server.close();
  };
  provider.playlist.url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return { provider, close };
}
