import type { BackendClient } from '#core/net/backend_client.ts';
import { readData } from '#core/net/response_envelope.ts';
import { isObject, textOf } from '#core/read_values.ts';
import type { StreamUrls } from '../provider_client.ts';

const TIMEOUT_MS = 15_000;

/** Asks the backend about the active playlist's streams. Rejects when the backend is unreachable. */
export class BackendStreamService implements StreamUrls {
  constructor(private readonly http: Pick<BackendClient, 'get'>) {}

  liveStreamUrl(streamId: number) {
    return this.#address(`live/stream-url/${streamId}`);
  }
  timeshiftUrl(streamId: number, durationMinutes: number, start: string) {
    return this.#address(`live/timeshift-url/${streamId}?start=${start}&duration=${durationMinutes}`);
  }
  movieStreamUrl(streamId: number, extension: string) {
    return this.#address(`vod/stream-url/${streamId}?ext=${encodeURIComponent(extension)}`);
  }
  episodeStreamUrl(episodeId: number, extension: string) {
    return this.#address(`series/stream-url/${episodeId}?ext=${encodeURIComponent(extension)}`);
  }

  async #address(path: string) {
    const data = await this.#ask(path);
    return (isObject(data) && textOf(data.streamUrl)) || null;
  }

  async #ask(path: string) {
    const options = { timeoutMs: TIMEOUT_MS, isAboutPlaylist: true };
    return readData(await this.http.get(`/player/${path}`, options));
  }
}
