import { isYoungerThan } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import { askWhole } from '#core/net/whole_answer.ts';
import { toFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { Platform } from '#platform/platform.ts';

interface NetworkPlaces {
  /** Host names whose look-up tells whether there is a network. */
  readonly referenceHosts: readonly string[];
  /** An address that responds at once, used to time the connection; null when none is configured. */
  readonly probeUrl: string | null;
}

const KEPT_MS = 300_000;
const LOOK_UP_MS = 3000;
const PROBE_MS = 5000;

const OFFLINE = 1;
const UNMETERED = 99;
const UNKNOWN_MOBILE = 3;
/** Pairs of a minimum rate in megabits per second and the highest quality rank that it carries. */
const MOBILE_SCORES = [
  [30, 5],
  [15, 4],
  [8, 3],
  [3, 2],
] as const;
/**
 * For responses too short to measure a rate: pairs of a maximum time in milliseconds and the assumed rate.
 */
const RATES_BY_TIME = [
  [10, 100],
  [50, 50],
  [100, 25],
  [200, 10],
  [500, 5],
] as const;
const SLOWEST_RATE = 2;
const LONG_ENOUGH_BYTES = 500;
const log = createLog('NetworkCost');

/** Estimates the highest quality rank that the network can carry. Only mobile connections are limited. */
export class NetworkCost {
  #known: { score: number; at: number } | null = null;

  constructor(
    private readonly platform: Pick<Platform, 'http' | 'device'>,
    private readonly places: NetworkPlaces,
  ) {}

  async measure() {
    if (this.#known && isYoungerThan(KEPT_MS, this.#known.at)) return this.#known.score;
    const score = await this.#measure();
    if (score !== OFFLINE) this.#known = { score, at: Date.now() };
    return score;
  }

  async #measure() {
    const { device, http } = this.platform;
    const { referenceHosts, probeUrl } = this.places;
    const lookUps = referenceHosts.map((name) => http.lookUp(name));
    const isOnline =
      lookUps.length === 0 ||
      (await waitAtMost(LOOK_UP_MS, Promise.any(lookUps).then(isTrue, isFalse), false));
    if (!isOnline) return OFFLINE;
    const links = await device.networkLinks();
    // A cable is as good as Wi-Fi.
    if (!links.includes('mobile') || links.includes('wifi') || links.includes('ethernet')) return UNMETERED;
    const rate = probeUrl && (await this.#measureRate(probeUrl));
    if (!rate) return UNKNOWN_MOBILE;
    return MOBILE_SCORES.find(([least]) => rate >= least)?.[1] ?? 1;
  }

  /** In megabits per second. */
  async #measureRate(address: string) {
    const begin = performance.now();
    try {
      const { text } = await askWhole(this.platform.http, { address }, { timeoutMs: PROBE_MS });
      return rateOf(performance.now() - begin, text.length);
    } catch (error) {
      log('not measured:', toFailure(error).code);
      return null;
    }
  }
}

export function rateOf(milliseconds: number, bytes: number) {
  if (milliseconds >= RATES_BY_TIME[0][0] && bytes >= LONG_ENOUGH_BYTES)
    return (bytes * 8) / (milliseconds * 1000);
  return RATES_BY_TIME.find(([most]) => milliseconds < most)?.[1] ?? SLOWEST_RATE;
}

const isTrue = () => true;
const isFalse = () => false;
