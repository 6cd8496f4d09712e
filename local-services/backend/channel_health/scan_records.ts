/*
 * Holds the probe results of one playlist's channels and works out counts, health scores and a
 * history from them. An instance starts from a copy of the stored record; setProbe and addRun
 * change that copy, and nothing reaches the household until save. Results are looked up by index
 * and name together. An instance made before another one saves does not see the other's results,
 * so readers that need fresh numbers must create theirs late.
 */
import { DAY_MS } from '../../durations.ts';
import type { Household } from '../household.ts';
import type { Channel } from './channel_list.ts';
import type { Probe } from './probe.ts';

/** The name tells whether a number still stands for the channel that was measured. */
type Measurement = Probe & { name: string; at?: number };
interface Snapshot {
  healthScore: number;
  scannedAt: string;
  worstCategory: string | undefined;
  total: number;
}
interface Stored {
  measurements: Record<number, Measurement>;
  /** The last run of each scan: "sample", or "category:" and a name. */
  runs: Record<string, { at: number; durationMs: number }>;
  snapshots: Snapshot[];
}

const KEPT_SNAPSHOTS = 200;
/** A smaller change of the score, in points, counts as stable. */
const TREND_POINTS = 2;

/**
 * Both bounds belong to the change: +2 is improving, -2 degrading, 1.9 stable.
 */
const trendOf = (change: number): 'improving' | 'degrading' | 'stable' =>
  change >= TREND_POINTS ? 'improving' : change <= -TREND_POINTS ? 'degrading' : 'stable';

/** What the scans of one playlist have measured. */
export class ScanRecords {
  readonly #key: string;
  readonly #stored: Stored;

  constructor(
    private readonly household: Household,
    playlistId: string,
  ) {
    this.#key = `playlist/${playlistId}/channel-health`;
    // The clone keeps setProbe and addRun from altering the object that the household handed out.
    this.#stored = structuredClone(
      household.get<Stored>(this.#key) ?? { measurements: {}, runs: {}, snapshots: [] },
    );
  }

  lastRun(scan: string) {
    return this.#stored.runs[scan];
  }

  get newestRun() {
    return Object.values(this.#stored.runs).sort((a, b) => b.at - a.at)[0];
  }

  probeOf(channel: Channel): Probe | undefined {
    return this.#measurementOf(channel);
  }

  /** Scans that run out of time thus get to all channels in turn: first to those without a result. */
  oldestFirst(channels: readonly Channel[]) {
    // No result sorts as -1, a result without a time as 0, others by their time. The sort is
    // stable, so channels that tie keep the order in which the caller chose them.
    const timeOf = (channel: Channel) => {
      const measured = this.#measurementOf(channel);
      return measured ? (measured.at ?? 0) : -1;
    };
    return channels.toSorted((one, other) => timeOf(one) - timeOf(other));
  }

  measured(channels: readonly Channel[]) {
    return channels.filter((channel) => this.probeOf(channel));
  }

  count(channels: readonly Channel[]) {
    const counts = { total: channels.length, up: 0, slow: 0, down: 0, unknown: 0 };
    for (const channel of channels) counts[this.probeOf(channel)?.status ?? 'unknown']++;
    return counts;
  }

  /**
   * A result is filed under the channel's index and replaces what was there, even if that belonged
   * to a channel of another name.
   */
  setProbe({ index, name }: Channel, probe: Probe) {
    this.#stored.measurements[index] = { ...probe, name, at: Date.now() };
  }

  /** Records a finished scan, and the health of all measured channels after it. */
  addRun(scan: string, durationMs: number, groups: ReadonlyMap<string, readonly Channel[]>) {
    this.#stored.runs[scan] = { at: Date.now(), durationMs };
    // Slow channels count against the score and unmeasured ones are left out: 6 up, 3 slow and 1
    // down give 60. With nothing measured, 0 / 0 gives NaN.
    const scoreOf = (channels: readonly Channel[]) => {
      const { up, slow, down } = this.count(channels);
      return (up / (up + slow + down)) * 100;
    };
    const all = [...groups.values()].flat();
    const healthScore = scoreOf(all);
    // The run stays noted, but a score that is no number must not enter the history.
    if (Number.isNaN(healthScore)) return;
    // A group without results scores NaN, which fails the comparison with 100 and so never reaches
    // the sort. If no group is below 100, there is no worst one.
    const [worst] = Array.from(groups, ([name, channels]) => ({ name, score: scoreOf(channels) }))
      .filter(({ score }) => score < 100)
      .sort((a, b) => a.score - b.score);
    const snapshot = {
      healthScore,
      scannedAt: new Date().toISOString(),
      worstCategory: worst?.name,
      total: this.measured(all).length,
    };
    this.#stored.snapshots = [...this.#stored.snapshots, snapshot].slice(-KEPT_SNAPSHOTS);
  }

  save() {
    return this.household.put(this.#key, this.#stored);
  }

  history(days: number) {
    const snapshots = this.#stored.snapshots.filter(
      ({ scannedAt }) => Date.parse(scannedAt) > Date.now() - days * DAY_MS,
    );
    const last = snapshots.at(-1);
    if (!last) return { days, snapshots };
    // A single snapshot is compared with itself, so its change is 0 and its trend stable.
    const change = last.healthScore - snapshots[0]!.healthScore;
    const summary = {
      currentHealthScore: last.healthScore,
      trend: trendOf(change),
      avgHealthScore: snapshots.reduce((sum, { healthScore }) => sum + healthScore, 0) / snapshots.length,
      totalChannels: last.total,
      dataPoints: snapshots.length,
      worstCategory: last.worstCategory,
    };
    return { days, snapshots, summary };
  }

  #measurementOf({ index, name }: Channel) {
    const measured = this.#stored.measurements[index];
    return measured?.name === name ? measured : undefined;
  }
}
