import { stableNumber } from '../stable_number.ts';
import type { StreamAddress } from './stream_address.ts';

/**
 * Numbers the entries of one kind, the same ones at each reading: a stream that its provider numbers has that one, any
 * other one that follows from its address.
 */
export class EntryIds {
  /** Where each number was seen. */
  readonly #places = new Map<number, number>();
  readonly #shared: ReadonlySet<number>;
  /** Numbers that turned out to stand for several streams, as in lists put together from two providers. */
  readonly found = new Set<number>();

  /** `shared` are the numbers that an earlier reading found. */
  constructor(shared: ReadonlySet<number> = new Set()) {
    this.#shared = shared;
  }

  idOf({ text, number, folder }: StreamAddress) {
    if (number === null || this.#shared.has(number)) return stableNumber(text);
    // Some servers name every stream "0.m3u8" and tell them apart by the query.
    const place = text.includes('?') ? stableNumber(text) % 2 ** 30 : folder.hash;
    const known = this.#places.get(number);
    if (known === undefined) this.#places.set(number, place);
    else if (known !== place) this.found.add(number);
    return number;
  }
}
