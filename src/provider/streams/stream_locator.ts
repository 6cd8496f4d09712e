import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { orNull } from '#core/services/failure.ts';
import type { PlaylistItem, WantedFile, WantedStream } from '#core/titles.ts';
import type { StreamAddresses } from './stream_addresses.ts';

const VALID_MS = 10 * MINUTE_MS;
/** For links that expire: enough for a launch that asks while it still checks the title. */
const SHORTLY_VALID_MS = 10_000;

export interface StreamLocatorParts {
  streamAddresses: Omit<StreamAddresses, 'otherLiveFormats'>;
  /** Asks the backend for a film or an episode of another playlist. */
  addressElsewhere: (file: WantedFile) => Promise<string | null>;
  /** Null for an item that is not the active playlist's. */
  catalogueId: (item: PlaylistItem) => number | null;
  /** Whether the provider's links work for a short time only, and sometimes only the newest one. */
  linksExpire: () => boolean;
  /** Changes with the login of the active playlist. */
  loginKey: () => string | number;
}

/**
 * The only way from a stream to its address. A stream is known by its number and its playlist, because other
 * playlists have other streams of the same number. Nothing else keeps addresses: this has one ready ahead
 * of the viewer's tap.
 */
export class StreamLocator {
  #prefetched: { key: string; at: number; address: Promise<string | null> } | null = null;

  constructor(private readonly parts: StreamLocatorParts) {}

  get linksExpire() {
    return this.parts.linksExpire();
  }

  /**
   * Takes no connection: other devices may be watching over the only one. Where links expire, call it only for what the
   * viewer has asked for.
   */
  async prefetch(stream: WantedStream) {
    const address = this.#prefetchedFor(stream) ?? this.#resolve(stream);
    if (address !== this.#prefetched?.address)
      this.#prefetched = { key: this.#keyOf(stream), at: Date.now(), address };
    await address;
  }

  /**
   * For what nobody watches yet, such as a download or the next episode: the address at which it probably is. Takes no
   * connection. Returns null when there is none.
   */
  async probableAddressOf(stream: WantedFile) {
    const address = await this.#take(stream).catch(orNull);
    return address && this.#isListed(stream) ? this.parts.streamAddresses.probable(address) : address;
  }

  /** For what the viewer watches now. Returns null when there is none, or when nobody answers. */
  addressOf(stream: WantedStream) {
    return this.find(stream).catch(orNull);
  }

  /**
   * Returns null when there is none. Fails when the provider of a channel does not answer. A prefetched address is
   * used once, and only for the very same stream.
   */
  async find(stream: WantedStream) {
    const address = await this.#take(stream);
    return address && this.#isListed(stream) ? this.parts.streamAddresses.check(address) : address;
  }

  #isListed({ kind, item }: WantedStream) {
    return kind !== 'live' && this.parts.catalogueId(item) !== null;
  }

  async #take(stream: WantedStream) {
    const prefetched = this.#prefetchedFor(stream);
    // The new link may end the older one.
    if (prefetched !== null || this.parts.linksExpire()) this.#prefetched = null;
    return (await prefetched) || (await this.#request(stream)) || null;
  }

  #prefetchedFor(stream: WantedStream) {
    const held = this.#prefetched;
    const validMs = this.parts.linksExpire() ? SHORTLY_VALID_MS : VALID_MS;
    return held?.key === this.#keyOf(stream) && isYoungerThan(validMs, held.at) ? held.address : null;
  }

  #keyOf({ kind, item, ...stream }: WantedStream) {
    const format = 'containerExtension' in stream ? stream.containerExtension : stream.replay?.start;
    return [this.parts.loginKey(), item.playlistId, kind, item.id, format].join('|');
  }

  async #resolve(stream: WantedStream) {
    return (await this.#request(stream).catch(orNull)) || null;
  }

  async #request(stream: WantedStream) {
    const { streamAddresses, addressElsewhere, catalogueId } = this.parts;
    const streamId = catalogueId(stream.item);
    if (stream.kind === 'live') {
      // The backend locates only films and episodes.
      if (streamId === null) return null;
      const { replay } = stream;
      return replay
        ? streamAddresses.fetchTimeshiftUrl(streamId, replay.durationMin, replay.start)
        : streamAddresses.resolveLiveStreamUrl(streamId);
    }
    if (streamId === null) return addressElsewhere(stream);
    const { kind, containerExtension, categoryId, name } = stream;
    return kind === 'movie'
      ? streamAddresses.resolveFilmStreamUrl(streamId, containerExtension, categoryId, name)
      : streamAddresses.resolveEpisodeStreamUrl(streamId, containerExtension);
  }
}
