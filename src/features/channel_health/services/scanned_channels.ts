/*
 * Answers which results of one scan to show for a filter, and in what order. `visible` takes the
 * list sorted for the chosen key and filters it, which keeps that order. Sorted lists and prepared
 * words stay in the instance, so the results must not change after construction; a new scan needs
 * a new instance.
 */
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import type { ChannelHealthResult, ChannelStatus } from './records.ts';

export interface ResultFilter {
  readonly statusFilter: ChannelStatus | null;
  readonly sortKey: 'name' | 'status' | 'responseTime';
  readonly filterText: string;
}

const STATUS_RANKS = { down: 0, unknown: 1, slow: 2, up: 3 };
type Order = (a: ChannelHealthResult, b: ChannelHealthResult) => number;
/** By status and by latency, the worst channels come first. */
const ORDERS: Record<ResultFilter['sortKey'], Order> = {
  name: (a, b) => (a.name.toLowerCase() < b.name.toLowerCase() ? -1 : 1),
  status: (a, b) => STATUS_RANKS[a.status] - STATUS_RANKS[b.status],
  responseTime: (a, b) => b.responseTime - a.responseTime,
};

/** The results of a scan. Sorts them once for each order and reads each name once, as a list can have 30,000. */
export class ScannedChannels {
  readonly #sorted = new Map<ResultFilter['sortKey'], readonly ChannelHealthResult[]>();
  readonly #words = new Map<ChannelHealthResult, string>();

  constructor(private readonly results: readonly ChannelHealthResult[]) {}

  /**
   * The cheap status test runs first and an empty query skips the text test, so words are prepared
   * only for channels that need them.
   */
  visible({ statusFilter, sortKey, filterText }: ResultFilter) {
    const query = comparableWords(filterText);
    return this.#inOrder(sortKey).filter(
      (result) =>
        (!statusFilter || result.status === statusFilter) &&
        (query === '' || hasWords(this.#wordsOf(result), query)),
    );
  }

  #inOrder(sortKey: ResultFilter['sortKey']) {
    // `toSorted` makes a copy, which leaves the given results in their own order for the next sort
    // key.
    const sorted = this.#sorted.get(sortKey) ?? this.results.toSorted(ORDERS[sortKey]);
    this.#sorted.set(sortKey, sorted);
    return sorted;
  }

  #wordsOf(result: ChannelHealthResult) {
    const words = this.#words.get(result) ?? comparableWords(`${result.name} ${result.group}`);
    this.#words.set(result, words);
    return words;
  }
}
