import { stableNumber } from '../stable_number.ts';
import type { StreamAddress } from './stream_address.ts';

/**
 * Numbers the entries of one kind, the same ones at each reading: a stream that its provider numbers has that one, any
 * other one that follows from its address.
 */
export class EntryIds {
  /** Each number that was seen, and where. */
  readonly #numbers: number[] = [];
  readonly #places: number[] = [];
  readonly #shared: ReadonlySet<number>;

  /** `shared` are the numbers that an earlier reading found. */
  constructor(shared: ReadonlySet<number> = new Set()) {
    this.#shared = shared;
  }

  idOf({ text, number, folder, hasQuery }: StreamAddress) {
    if (number === null || this.#shared.has(number)) return stableNumber(text.toString());
    // Some servers name every stream "0.m3u8" and tell them apart by the query.
    this.#places.push(hasQuery ? stableNumber(text.toString()) % 2 ** 30 : folder.hash);
    this.#numbers.push(number);
    return number;
  }

  /** Numbers that turned out to stand for several streams, as in lists put together from two providers. */
  findShared() {
    // To sort 400,000 numbers takes 40 ms, to fill a map with them 160.
    const sorted = new Float64Array(this.#numbers).sort();
    const repeated = new Set<number>();
    for (let at = 1; at < sorted.length; at++) if (sorted[at] === sorted[at - 1]) repeated.add(sorted[at]!);
    const firstPlaces = new Map<number, number>();
    const found = new Set<number>();
    this.#numbers.forEach((number, at) => {
      if (!repeated.has(number)) return;
      if (!firstPlaces.has(number)) firstPlaces.set(number, this.#places[at]!);
      else if (firstPlaces.get(number) !== this.#places[at]) found.add(number);
    });
    return found;
  }
}
