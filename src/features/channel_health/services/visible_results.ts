/*
 * Filters and sorts scan results in one pass that keeps nothing between calls. Each call prepares
 * the words of every channel that passes the status test.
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
  // 900 ms comes before 120 ms, and a channel without a figure, read as 0, comes last.
  responseTime: (a, b) => b.responseTime - a.responseTime,
};

/**
 * The filters run first, so only matches are sorted, and `sort` works on their new array and not
 * on the caller's `results`.
 */
export function visibleResults(
  results: readonly ChannelHealthResult[],
  { statusFilter, sortKey, filterText }: ResultFilter,
) {
  const query = comparableWords(filterText);
  return results
    .filter(({ status }) => !statusFilter || status === statusFilter)
    .filter(({ name, group }) => hasWords(comparableWords(`${name} ${group}`), query))
    .sort(ORDERS[sortKey]);
}
