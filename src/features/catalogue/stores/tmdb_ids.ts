import type { SlicedWork } from '#core/time_slices.ts';
import type { CatalogueTitle } from './title_index.ts';

/** Few, because each of the first ones writes to new memory, which can take 20 µs. */
const TITLES_IN_A_STEP = 50;

/**
 * Where the entries of each TMDB id stand in a list. It is made before the list is shown, and so of typed
 * arrays: for 150,000 films they take 12 ms and 2 MB, where a `Map` takes 100 and 12.
 */
export class TmdbIds<Title extends CatalogueTitle> {
  /** By hash: the last entry with an id. Both arrays hold positions plus 1, and 0 for none. */
  readonly #last: Int32Array;
  /** By position: the entry before it that has the same id. */
  readonly #previous: Int32Array;
  /** Each id that several entries have. */
  readonly #shared: number[] = [];
  readonly #shift: number;
  /** Odd and random, so that no list can force collisions. */
  readonly #factor = (Math.random() * 2 ** 32) | 1;

  private constructor(readonly titles: readonly Title[]) {
    const bits = Math.ceil(Math.log2(titles.length + 1)) + 1;
    this.#shift = 32 - bits;
    this.#last = new Int32Array(2 ** bits);
    this.#previous = new Int32Array(titles.length);
  }

  static *read<Title extends CatalogueTitle>(titles: readonly Title[]): SlicedWork<TmdbIds<Title>> {
    const ids = new TmdbIds(titles);
    for (let at = 0; at < titles.length; at++) {
      if (at % TITLES_IN_A_STEP === 0) yield;
      ids.#add(at);
    }
    return ids;
  }

  /** In the order of the list. */
  with(tmdbId: number): Title[] {
    const found: Title[] = [];
    for (let at = this.#last[this.#slotOf(tmdbId)]!; at > 0; at = this.#previous[at - 1]!)
      found.push(this.titles[at - 1]!);
    return found.reverse();
  }

  /** The entries of each id that several have. */
  *shared() {
    for (const tmdbId of this.#shared) yield this.with(tmdbId);
  }

  #add(at: number) {
    const { tmdbId } = this.titles[at]!;
    if (tmdbId === null) return;
    const slot = this.#slotOf(tmdbId);
    const previous = this.#last[slot]!;
    if (previous > 0 && this.#previous[previous - 1] === 0) this.#shared.push(tmdbId);
    this.#previous[at] = previous;
    this.#last[slot] = at + 1;
  }

  #slotOf(tmdbId: number) {
    const last = this.#last;
    let slot = Math.imul(tmdbId, this.#factor) >>> this.#shift;
    while (last[slot] !== 0 && this.titles[last[slot]! - 1]!.tmdbId !== tmdbId)
      slot = (slot + 1) & (last.length - 1);
    return slot;
  }
}
