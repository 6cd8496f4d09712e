import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { isFinalRefusal, readMembers } from '#core/net/response_envelope.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { type SeriesDetail, seriesDetailFromJson } from '#provider/catalogue/series_detail.ts';
import { tmdbIdsConflict } from '../matching/title_match.ts';
import type { EpisodeLists } from './episode_lists.ts';
import { withIdSource } from './identified_detail.ts';
import { mergeSeriesDetail } from './merge_details.ts';

const BACKEND_MS = 15_000;
/** A provider that took longer than this to fail is not asked twice. */
const QUICK_FAILURE_MS = 5000;

export const hasEpisodes = (detail: SeriesDetail | null | undefined): detail is SeriesDetail =>
  Boolean(detail?.episodesBySeason.size);

/** A mere description would pass for a series that has no episodes. */
const withEpisodes = (detail: SeriesDetail | null | undefined) => (hasEpisodes(detail) ? detail : null);

/** The places that series details come from. Each request fails independently. */
export class SeriesDetailSources {
  constructor(
    private readonly episodeLists: Pick<EpisodeLists, 'read'>,
    private readonly http: Pick<BackendClient, 'get'>,
  ) {}

  /** Yields the first usable response, then the backend's merged over the provider's. */
  async *details(seriesId: number, tmdbId: number | null, isWanted: () => boolean) {
    const ended = new AbortController();
    const startedAt = Date.now();
    let providerMs = 0;
    const readProvider = async () => withIdSource(await this.episodeLists.read(seriesId));
    const fromProvider = readProvider().finally(() => {
      providerMs = Date.now() - startedAt;
    });
    const fromBackend = this.backendDetail(seriesId, tmdbId, ended.signal);
    try {
      const first = await Promise.race([
        fromProvider,
        fromBackend.then((detail) => (hasEpisodes(detail) ? detail : fromProvider)),
      ]);
      if (first) yield first;
      let [local, fresh] = await Promise.all([fromProvider, fromBackend]);
      if (!local && !hasEpisodes(fresh) && providerMs < QUICK_FAILURE_MS && isWanted())
        local = await readProvider();
      // The backend may have been asked by a wrong id.
      const isSame = !tmdbIdsConflict(local?.tmdbId, fresh?.tmdbId);
      const last =
        local && fresh && isSame ? mergeSeriesDetail(local, fresh) : (local ?? withEpisodes(fresh));
      if (last && fresh === undefined) yield { ...last, isPartial: true };
      else if (last && last !== first) yield last;
    } finally {
      ended.abort();
    }
  }

  /** Null for a series that the backend does not describe, undefined when it may do so later. */
  async backendDetail(seriesId: number, tmdbId: number | null, signal?: AbortSignal) {
    const path = pathTo('/player/series/:id', { id: seriesId, tmdbId });
    try {
      const { series } = readMembers(
        await this.http.get(path, { timeoutMs: BACKEND_MS, signal, isAboutPlaylist: true }),
      );
      return isObject(series) ? withIdSource(seriesDetailFromJson(series), tmdbId) : null;
    } catch (error) {
      ignoreExpectedFailure(error);
      return isFinalRefusal(error) ? null : undefined;
    }
  }
}
