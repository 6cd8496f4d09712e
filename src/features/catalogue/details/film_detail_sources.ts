import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import { readData } from '#core/net/response_envelope.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { isObject } from '#sources/catalogue/row_facts.ts';
import type { DeviceSources } from './device_series_detail.ts';
import { filmDetailFromXtreamInfo, vodMovieDetailFromJson } from './film_detail.ts';

const BACKEND_MS = 6000;

/** The places that film details come from. Each request fails independently and then returns null. */
export class FilmDetailSources {
  constructor(
    private readonly device: DeviceSources,
    private readonly http: Pick<AuthHttpClient, 'sendAuthorized'>,
  ) {}

  /** M3U lists and portals have no details beyond the catalogue entry. */
  get hasOnlyCatalogue() {
    const { xtream, m3u, portal } = this.device;
    return !xtream.hasCredentials && (m3u.hasSource || portal.hasCredentials);
  }

  async providerMovieDetail(streamId: number) {
    const answer = await this.device.xtream.fetchXtreamVodInfo(streamId, true);
    if (!answer || Object.keys(answer).length === 0) return null;
    // Some servers leave the stream id out of the response.
    const movie = isObject(answer.movie_data) ? answer.movie_data : {};
    const named = { ...answer, movie_data: { ...movie, stream_id: movie.stream_id ?? streamId } };
    return orNull(async () => filmDetailFromXtreamInfo(named));
  }

  backendVodMovieDetail(streamId: number, tmdbId: number | null, signal: AbortSignal) {
    const path = `/player/vod/movie/${streamId}${tmdbId !== null && tmdbId > 0 ? `?tmdbId=${tmdbId}` : ''}`;
    return orNull(async () => {
      const data = readData(await this.http.sendAuthorized(path, { timeoutMs: BACKEND_MS, signal }));
      return isObject(data) && isObject(data.movie) ? vodMovieDetailFromJson(data.movie) : null;
    });
  }
}

const orNull = <Detail>(read: () => Promise<Detail>) =>
  read().catch((error) => {
    ignoreExpectedFailure(error);
    return null;
  });
