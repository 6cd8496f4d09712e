import { stableNumber } from '../stable_number.ts';
import type { StreamAddress } from './stream_address.ts';

/** The numbers are kept in so many parts. To look through all 400,000 at once takes 50 ms, and so does copying them. */
const PARTS = 64;

interface Part {
  readonly numbers: number[];
  /** Where each of them was seen. */
  readonly places: number[];
}

/**
 * Assigns ids that stay the same on every import: the provider's own number when the address has one, or
 * else a hash of the address.
 */
export class EntryIds {
  /** Every provider number seen. */
  readonly #parts = Array.from({ length: PARTS }, (): Part => ({ numbers: [], places: [] }));
  readonly #shared: ReadonlySet<number>;

  /** `shared` holds the ambiguous numbers that the first pass found. */
  constructor(shared: ReadonlySet<number> = new Set()) {
    this.#shared = shared;
  }

  idOf({ text, number, folder, hasQuery }: StreamAddress) {
    if (number === null || this.#shared.has(number)) return stableNumber(text.toString());
    const { numbers, places } = this.#parts[number % PARTS]!;
    // Some servers name every stream "0.m3u8" and tell them apart by the query.
    places.push(hasQuery ? stableNumber(text.toString()) % 2 ** 30 : folder.hash);
    numbers.push(number);
    return number;
  }

  /** Numbers that turned out to stand for several streams, as in lists put together from two providers. */
  findShared(): ReadonlySet<number> {
    return new Set([...this.sharedInParts()].flat());
  }

  /** The same, a part at a time. */
  *sharedInParts() {
    for (const part of this.#parts) yield sharedIn(part);
  }
}

function sharedIn({ numbers, places }: Part) {
  // To sort 400,000 numbers takes 40 ms, to fill a map with them 160.
  const sorted = new Float64Array(numbers).sort();
  const repeated = new Set<number>();
  for (let at = 1; at < sorted.length; at++) if (sorted[at] === sorted[at - 1]) repeated.add(sorted[at]!);
  if (repeated.size === 0) return [];
  const firstPlaces = new Map<number, number>();
  const found = new Set<number>();
  numbers.forEach((number, at) => {
    if (!repeated.has(number)) return;
    if (!firstPlaces.has(number)) firstPlaces.set(number, places[at]!);
    else if (firstPlaces.get(number) !== places[at]) found.add(number);
  });
  return [...found];
}

/** The id of a series, whose episodes share a name and a group. */
export const idOfSeries = (name: string, group: string) => stableNumber(`${group}\n${name}`);

/** The id of a category. Entries without a group share one that has no name. */
export const idOfCategory = (group: string) => (group === '' ? '0' : String(stableNumber(group)));
