import { growingPause, HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import type { Guide } from './guide_source.ts';

const FIRST_PAUSE_MS = MINUTE_MS;
const LONGEST_PAUSE_MS = 2 * HOUR_MS;
const LONGEST_REST_MS = 15 * MINUTE_MS;
/** After so many failures in a row, nobody waits for a guide. */
const MOST_FAILURES = 3;

interface Server {
  /** The guide that has failed last. */
  guide: string;
  rests: number;
  restingSince: number;
}

/**
 * Which guides are not asked for at the moment. A failure is that of the guide. Only when another one of the
 * same server fails next, the server rests.
 */
export class GuideFailures {
  readonly #guides = new Map<string, { at: number; times: number; isGone: boolean }>();
  readonly #servers = new Map<string, Server>();

  /** `isGone` when the server says that it has no such guide, which tells nothing of its others. */
  note({ key, host }: Guide, isGone = false) {
    const now = Date.now();
    this.#guides.set(key, { at: now, times: (this.#guides.get(key)?.times ?? 0) + 1, isGone });
    if (isGone) return;
    const server = this.#servers.get(host) ?? { guide: key, rests: 0, restingSince: 0 };
    const rested = server.guide === key ? server : { rests: server.rests + 1, restingSince: now };
    this.#servers.set(host, { ...rested, guide: key });
  }

  forget({ key, host }: Guide) {
    this.#guides.delete(key);
    this.#servers.delete(host);
  }

  hasFailed({ key }: Guide) {
    return this.#guides.has(key);
  }

  isPausing({ key, host }: Guide) {
    const failure = this.#guides.get(key);
    const server = this.#servers.get(host);
    return (
      (failure !== undefined &&
        isYoungerThan(growingPause(failure.times, FIRST_PAUSE_MS, LONGEST_PAUSE_MS), failure.at)) ||
      (server !== undefined &&
        server.rests > 0 &&
        isYoungerThan(growingPause(server.rests, FIRST_PAUSE_MS, LONGEST_REST_MS), server.restingSince))
    );
  }

  /** Whether a channel counts as one without programmes although this guide may have some. */
  isGivenUp({ key, host }: Guide) {
    const failure = this.#guides.get(key);
    return (
      failure?.isGone === true ||
      (failure?.times ?? 0) > MOST_FAILURES ||
      (this.#servers.get(host)?.rests ?? 0) > MOST_FAILURES
    );
  }
}
