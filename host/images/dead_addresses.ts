import { Failure, type FailureCode } from '#platform/contract.ts';

/** The next request may succeed: there was no connection, or the server was busy ('unavailable'). */
const PASSING: FailureCode[] = ['dns', 'refused', 'reset', 'socket', 'timeout', 'unavailable', 'unreachable'];
const REFUSED_FOR_MS = 3_600_000;
const PASSING_FOR_MS = 30_000;
/** After this many timeouts in a row the whole server counts as dead. */
const TIMEOUTS_OF_DEAD_SERVER = 3;
const SERVER_DEAD_FOR_MS = 60_000;
const MOST_KEPT = 20_000;

/**
 * Remembers failed picture addresses, of which playlists have many. A server that keeps timing out is skipped
 * entirely, because each attempt blocks a download slot for a long time.
 */
export class DeadAddresses {
  readonly #pauses = new Map<string, { since: number; ms: number }>();
  readonly #timeouts = new Map<string, number>();

  constructor(private readonly now: () => number) {}

  isDead(address: string) {
    return [address, new URL(address).origin].some((name) => {
      const pause = this.#pauses.get(name);
      const ageMs = this.now() - (pause?.since ?? 0);
      // The clock may have been wrong, and set back since.
      return pause !== undefined && ageMs >= 0 && ageMs < pause.ms;
    });
  }

  answered(address: string) {
    this.#timeouts.delete(new URL(address).origin);
  }

  failed(address: string, error: unknown) {
    const code = error instanceof Failure ? error.code : 'other';
    this.#keep(address, PASSING.includes(code) ? PASSING_FOR_MS : REFUSED_FOR_MS);
    if (code !== 'timeout') return;
    const { origin } = new URL(address);
    const timeouts = (this.#timeouts.get(origin) ?? 0) + 1;
    this.#timeouts.set(origin, timeouts);
    if (timeouts >= TIMEOUTS_OF_DEAD_SERVER) this.#keep(origin, SERVER_DEAD_FOR_MS);
  }

  /**
   * Records that the file was downloaded but is no picture, or that this machine was too
   * busy or its disk too full.
   */
  unusable(address: string, error: unknown) {
    const isNoPicture = error instanceof Failure && error.code === 'format';
    this.#keep(address, isNoPicture ? REFUSED_FOR_MS : PASSING_FOR_MS);
  }

  #keep(name: string, ms: number) {
    this.#pauses.delete(name);
    this.#pauses.set(name, { since: this.now(), ms });
    if (this.#pauses.size > MOST_KEPT) this.#pauses.delete(this.#pauses.keys().next().value!);
  }
}
