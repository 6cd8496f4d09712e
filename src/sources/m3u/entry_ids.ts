import { stableNumber } from '../stable_number.ts';
import type { StreamAddress } from './stream_address.ts';

/**
 * Numbers the entries of one kind, the same ones at each reading: a stream that its provider numbers has that one, any
 * other one that follows from its address.
 */
export class EntryIds {
  /** In which folder each number was seen. */
  readonly #folders = new Map<number, number>();
  readonly #shared: ReadonlySet<number>;
  /** Numbers that turned out to stand for several streams, as in lists put together from two providers. */
  readonly found = new Set<number>();

  /** `shared` are the numbers that an earlier reading found. */
  constructor(shared: ReadonlySet<number> = new Set()) {
    this.#shared = shared;
  }

  idOf({ text, number, folder }: StreamAddress) {
    if (number === null || this.#shared.has(number)) return stableNumber(text);
    const known = this.#folders.get(number);
    if (known === undefined) this.#folders.set(number, folder.hash);
    else if (known !== folder.hash) this.found.add(number);
    return number;
  }
}
