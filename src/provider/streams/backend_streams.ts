import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { textOf } from '#core/read_values.ts';
import type { StreamUrls } from '../provider_client.ts';

type StreamPath = `/player/${'live' | 'vod' | 'series'}/stream-url/:id` | '/player/live/timeshift-url/:id';

const TIMEOUT_MS = 15_000;

/** Asks the backend about the active playlist's streams. Rejects when the backend is unreachable. */
export class BackendStreamService implements StreamUrls {
  constructor(private readonly http: Pick<BackendClient, 'get'>) {}

  liveStreamUrl(streamId: number) {
    return this.#address(pathTo('/player/live/stream-url/:id', { id: streamId }));
  }
  timeshiftUrl(streamId: number, durationMinutes: number, start: string) {
    return this.#address(
      pathTo('/player/live/timeshift-url/:id', { id: streamId, start, duration: durationMinutes }),
    );
  }
  filmStreamUrl(streamId: number, extension: string) {
    return this.#address(pathTo('/player/vod/stream-url/:id', { id: streamId, ext: extension }));
  }
  episodeStreamUrl(episodeId: number, extension: string) {
    return this.#address(pathTo('/player/series/stream-url/:id', { id: episodeId, ext: extension }));
  }

  async #address(path: Parameters<typeof this.http.get<StreamPath>>[0]) {
    const { streamUrl } = readMembers(
      await this.http.get(path, { timeoutMs: TIMEOUT_MS, isAboutPlaylist: true }),
    );
    return textOf(streamUrl);
  }
}
