import { TimeSlices } from '#core/time_slices.ts';
import { categoryIdsOf } from '#provider/catalogue/item_categories.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { favouriteKeys } from '#text/channels/stored_key.ts';
import { Positions } from '../stores/positions.ts';

const CHANNELS_BETWEEN_RESTS = 200;

/** Indexes channels by one kind of key. Results keep the order of the list. */
export class ChannelIndex {
  readonly #positions = new Positions();

  private constructor(private readonly channels: readonly LiveChannel[]) {}

  /** 50,000 channels take some 5 ms. */
  static ofCategories(channels: readonly LiveChannel[]) {
    const index = new ChannelIndex(channels);
    for (const [position, channel] of channels.entries())
      for (const id of categoryIdsOf(channel)) index.#positions.add(id, position);
    return index;
  }

  /**
   * Deriving these keys from names takes twenty times as long, so this yields to the event loop as it goes.
   */
  static async ofFavouriteKeys(channels: readonly LiveChannel[]) {
    const index = new ChannelIndex(channels);
    const slices = new TimeSlices();
    for (const [position, channel] of channels.entries()) {
      for (const key of favouriteKeys(channel)) index.#positions.add(key, position);
      if (position % CHANNELS_BETWEEN_RESTS === 0) await slices.rest();
    }
    return index;
  }

  find(keys: Iterable<string>): LiveChannel[] {
    const found = new Set<number>();
    for (const key of keys) for (const position of this.#positions.get(key)) found.add(position);
    return [...found].sort((one, other) => one - other).map((position) => this.channels[position]!);
  }

  has(keys: readonly string[]) {
    return keys.some((key) => this.#positions.has(key));
  }
}
