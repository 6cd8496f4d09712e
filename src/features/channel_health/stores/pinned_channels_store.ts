import { isObject, objectsOf } from '#core/read_values.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey } from '#core/storage/cache_type.ts';
import { Turns } from '#core/turns.ts';
import type { ChannelHealthService } from '../services/channel_health_service.ts';
import {
  type ChannelHealthResult,
  type ChannelSearchHit,
  type PinnedChannel,
  readSearchHit,
  readStoredPin,
  storedFormOfPin,
  withProbe,
} from '../services/records.ts';
import { orderedBy } from './ordered_by.ts';

const NONE: readonly PinnedChannel[] = [];

/** A change shows at once and is sent in order. If the backend refuses it, the next load undoes it. */
export class PinnedChannelsStore {
  readonly list: Resource<readonly PinnedChannel[]>;
  readonly #turns = new Turns();

  constructor(
    private readonly service: ChannelHealthService,
    cache: Pick<CacheManager, 'getCached' | 'setCached'>,
    private readonly playlistId: () => string | null,
  ) {
    this.list = new Resource<readonly PinnedChannel[]>({
      scope: playlistId,
      maxAgeMs: 0,
      fetch: async (id) => {
        const pins = await this.#turns.take(id, () => service.fetchPinnedChannels(id));
        // The backend stores no status.
        return pins.map((pin) => {
          const { status, responseTime } = this.channels.find((known) => isSameChannel(known, pin)) ?? pin;
          return { ...pin, status, responseTime };
        });
      },
      stored: {
        async read(id) {
          const document = await cache.getCached(cacheKey('pinnedChannels', id));
          return {
            value: objectsOf(isObject(document) && document.channels).map(readStoredPin),
            ageMs: Number.POSITIVE_INFINITY,
          };
        },
        write: (id, pins) =>
          cache.setCached(
            cacheKey('pinnedChannels', id),
            { channels: pins.map(storedFormOfPin) },
            'pinnedChannels',
          ),
      },
    });
  }

  get channels() {
    return this.list.value ?? NONE;
  }

  isPinned(channel: ChannelName) {
    return this.channels.some((pin) => isSameChannel(pin, channel));
  }

  /** A pin takes the place of a former channel of that number, as backends keep one for each number. */
  togglePin(channel: ChannelSearchHit) {
    if (this.isPinned(channel)) return this.unpin(channel.index);
    const pin = { ...readSearchHit(channel), pinnedAt: new Date().toISOString() };
    this.list.update((pins) => [pin, ...pins.filter(({ index }) => index !== pin.index)]);
    return this.#send((id) => this.service.pinChannel(id, pin));
  }

  unpin(index: number) {
    this.list.update((pins) => pins.filter((pin) => pin.index !== index));
    return this.#send((id) => this.service.unpinChannel(id, index));
  }

  reorder(indexes: readonly number[]) {
    this.list.update((pins) => orderedBy(pins, ({ index }) => index, indexes));
    return this.#send((id) => this.service.reorderPinnedChannels(id, indexes));
  }

  refreshPinnedFromProbe(index: number, probe: ChannelHealthResult) {
    const isProbed = (pin: PinnedChannel) => isSameChannel(pin, { index, name: probe.name });
    if (this.channels.some(isProbed))
      this.list.update((pins) => pins.map((pin) => (isProbed(pin) ? withProbe(pin, probe) : pin)));
  }

  async #send(request: (playlistId: string) => Promise<void>) {
    const id = this.playlistId();
    if (id) await this.#turns.take(id, () => request(id)).catch(ignoreExpectedFailure);
  }
}

/** Providers give the number of one channel to another. */
const isSameChannel = (one: ChannelName, other: ChannelName) =>
  one.index === other.index && one.name === other.name;
type ChannelName = Pick<ChannelSearchHit, 'index' | 'name'>;
