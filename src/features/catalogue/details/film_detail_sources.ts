import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { isFinalRefusal, readMembers } from '#core/net/response_envelope.ts';
import { isObject } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { ActiveProvider } from '#features/playlists';
import { filmDetailFromCatalogue, filmDetailFromJson } from '#provider/catalogue/film_detail.ts';
import type { Film } from '#provider/catalogue/records.ts';
import { withIdSource } from './identified_detail.ts';

const BACKEND_MS = 6000;

/** The places that film details come from. Each request fails independently, and returns null unless it says otherwise. */
export class FilmDetailSources {
  constructor(
    private readonly activeProvider: Pick<ActiveProvider, 'client'>,
    private readonly http: Pick<BackendClient, 'get'>,
  ) {}

  /** What the provider knows. For many kinds of playlists that is no more than the `listed` film. */
  async providerFilmDetail(streamId: number, listed: Film | null) {
    const { client } = this.activeProvider;
    if (client?.filmDetail) return withIdSource(await client.filmDetail(streamId));
    return client && listed && filmDetailFromCatalogue(listed, streamId);
  }

  /** What only a further request to the provider tells. Null when there is no such request, or it fails. */
  async providerDescription(streamId: number, { versions, rawNames }: Film) {
    const name = rawNames[versions.findIndex((version) => version.id === streamId)];
    if (!name) return null;
    return (await this.activeProvider.client?.filmDescription?.(streamId, name)) ?? null;
  }

  /** Null for a film that the backend does not describe, undefined when it may do so later. */
  async backendFilmDetail(streamId: number, tmdbId: number | null, signal: AbortSignal) {
    const path = pathTo('/player/vod/movie/:id', { id: streamId, tmdbId });
    try {
      const { movie } = readMembers(
        await this.http.get(path, { timeoutMs: BACKEND_MS, signal, isAboutPlaylist: true }),
      );
      return isObject(movie) ? withIdSource(filmDetailFromJson(movie), tmdbId) : null;
    } catch (error) {
      ignoreExpectedFailure(error);
      return isFinalRefusal(error) ? null : undefined;
    }
  }
}
