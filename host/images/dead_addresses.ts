import { isYoungerThan } from '#text/pauses.ts';

/** Short whatever the failure: behind the login page of a train's network, every picture seems to be a web page. */
const PAUSE_MS = 30_000;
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
      return pause !== undefined && isYoungerThan(pause.ms, pause.since, this.now());
    });
  }

  answered(address: string) {
    this.#timeouts.delete(new URL(address).origin);
  }

  /** Also for a file that is no picture. `isSilent`: its server has not answered in time. */
  failed(address: string, isSilent = false) {
    this.#keep(address, PAUSE_MS);
    if (!isSilent) return;
    const { origin } = new URL(address);
    const timeouts = (this.#timeouts.get(origin) ?? 0) + 1;
    this.#timeouts.set(origin, timeouts);
    if (timeouts >= TIMEOUTS_OF_DEAD_SERVER) this.#keep(origin, SERVER_DEAD_FOR_MS);
  }

  #keep(name: string, ms: number) {
    this.#pauses.delete(name);
    this.#pauses.set(name, { since: this.now(), ms });
    if (this.#pauses.size > MOST_KEPT) this.#pauses.delete(this.#pauses.keys().next().value!);
  }
}
