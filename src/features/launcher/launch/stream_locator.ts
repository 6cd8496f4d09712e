import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { PlaylistItem, WantedStream } from '#core/titles.ts';
import type { ExplorerService } from '#features/metadata';
import type { StreamAddresses } from '#provider/streams/stream_addresses.ts';

export type { WantedStream };

const PREFETCH_VALID_MS = 10 * 60_000;

export interface StreamLocatorParts {
  streamAddresses: Pick<StreamAddresses, 'resolveFilmStreamUrl' | 'resolveEpisodeStreamUrl'>;
  explorerService: Pick<ExplorerService, 'getStreamUrl'>;
  /** Null for an item that only the backend can locate. */
  catalogueId: (item: PlaylistItem) => number | null;
  /** Changes with the login of the active playlist. */
  loginKey: () => string | number;
}

/** Turns a stream into its address, and keeps one address ready ahead of the viewer's tap. */
export class StreamLocator {
  #prefetched: { key: string; at: number; address: Promise<string | null> } | null = null;

  constructor(private readonly parts: StreamLocatorParts) {}

  async prefetch(stream: WantedStream) {
    const address = this.#prefetchedFor(stream) ?? this.#resolve(stream);
    if (address !== this.#prefetched?.address)
      this.#prefetched = { key: this.#keyOf(stream), at: Date.now(), address };
    await address;
  }

  /** Returns null when there is none. A prefetched address is used once, and only for the very same stream. */
  async addressOf(stream: WantedStream) {
    const prefetched = this.#prefetchedFor(stream);
    if (prefetched !== null) this.#prefetched = null;
    return (await prefetched) || this.#resolve(stream);
  }

  #prefetchedFor(stream: WantedStream) {
    const held = this.#prefetched;
    return held?.key === this.#keyOf(stream) && Date.now() - held.at < PREFETCH_VALID_MS
      ? held.address
      : null;
  }

  #keyOf({ kind, item, containerExtension }: WantedStream) {
    return [this.parts.loginKey(), item.playlistId, kind, item.id, containerExtension].join('|');
  }

  async #resolve(stream: WantedStream) {
    return (await this.#request(stream).catch(ignoreExpectedFailure)) || null;
  }

  #request({ kind, item, containerExtension, categoryId }: WantedStream) {
    const { streamAddresses, explorerService, catalogueId } = this.parts;
    const streamId = catalogueId(item);
    if (streamId === null) {
      const { playlistId, id } = item;
      const episode = kind === 'episode' && { contentType: 'series', episodeId: id, containerExtension };
      return explorerService.getStreamUrl({ playlistId, streamId: id, ...episode });
    }
    return kind === 'movie'
      ? streamAddresses.resolveFilmStreamUrl(streamId, containerExtension, categoryId)
      : streamAddresses.resolveEpisodeStreamUrl(streamId, containerExtension);
  }
}
