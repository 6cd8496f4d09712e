import { Failure, type FailureCode } from '#platform/contract.ts';

const UNREACHED: FailureCode[] = ['dns', 'refused', 'reset', 'socket', 'timeout', 'unreachable'];
const REFUSED_FOR_MS = 3_600_000;
/** The network may come back any moment. */
const UNREACHED_FOR_MS = 30_000;
/** So many time-outs in a row, and nobody is behind that name. */
const TIMEOUTS_OF_DEAD_SERVER = 3;
const SERVER_DEAD_FOR_MS = 60_000;
const MOST_KEPT = 20_000;

/**
 * Lists are full of pictures that are gone. Each costs one try; a server that never answers costs a few, because each
 * of them keeps a download from others for a long time.
 */
export class DeadAddresses {
  readonly #until = new Map<string, number>();
  readonly #timeouts = new Map<string, number>();

  constructor(private readonly now: () => number) {}

  isDead(address: string) {
    return [address, new URL(address).origin].some((name) => (this.#until.get(name) ?? 0) > this.now());
  }

  answered(address: string) {
    this.#timeouts.delete(new URL(address).origin);
  }

  failed(address: string, error: unknown) {
    const code = error instanceof Failure ? error.code : 'other';
    this.#keep(address, UNREACHED.includes(code) ? UNREACHED_FOR_MS : REFUSED_FOR_MS);
    if (code !== 'timeout') return;
    const { origin } = new URL(address);
    const timeouts = (this.#timeouts.get(origin) ?? 0) + 1;
    this.#timeouts.set(origin, timeouts);
    if (timeouts >= TIMEOUTS_OF_DEAD_SERVER) this.#keep(origin, SERVER_DEAD_FOR_MS);
  }

  /** Its file came, but no picture was made of it. */
  unreadable(address: string, error: unknown) {
    const wasBusy = error instanceof Failure && error.code === 'timeout';
    this.#keep(address, wasBusy ? UNREACHED_FOR_MS : REFUSED_FOR_MS);
  }

  #keep(name: string, durationMs: number) {
    this.#until.delete(name);
    this.#until.set(name, this.now() + durationMs);
    if (this.#until.size > MOST_KEPT) this.#until.delete(this.#until.keys().next().value!);
  }
}
