import type { StreamAccount } from '#platform/contract.ts';

/** Most providers go on counting a closed connection for seconds, and a viewer who zaps is back by then. */
export const COUNTED_MS = 10_000;
/** A few need this long. */
const LONGEST_COUNTED_MS = 60_000;

/** Who reads, the most important first. */
const PURPOSES = ['watching', 'download', 'probe'] as const;
type Purpose = (typeof PURPOSES)[number];
const rankOf = ({ purpose }: Pick<Place, 'purpose'>) => PURPOSES.indexOf(purpose);

/** Holds one of an account's connections. */
export interface Reader {
  /** Aborted when somebody more important needs the connection. Close it then. */
  readonly signal: AbortSignal;
  leave(): void;
  /**
   * Instead of `leave`, when the provider has refused. Returns whether our own other
   * connections may be the reason.
   */
  leaveRefused(): boolean;
}
interface Place {
  readonly purpose: Purpose;
  readonly interruption: AbortController;
  /** Set once the player has closed, while the provider may still count its connection. */
  closing?: NodeJS.Timeout;
}

/** One line for each account at a provider. */
export class ProviderLines {
  readonly #lines = new Map<string, ProviderLine>();

  constructor(private readonly countedMs = COUNTED_MS) {}

  /** What belongs to no account has a line to itself, without a limit. */
  of({ id, connections }: StreamAccount | undefined = { id: '', connections: Number.POSITIVE_INFINITY }) {
    const line = (id && this.#lines.get(id)) || new ProviderLine(this.countedMs);
    if (id) this.#lines.set(id, line);
    if (connections !== undefined) line.allow(connections);
    return line;
  }
}

/**
 * Shares out the connections of one account. Players never wait: downloads and probes that are in their way
 * are interrupted. Downloads wait for players and interrupt probes.
 */
export class ProviderLine {
  /** An account that does not say has one. */
  #connections = 1;
  /**
   * What a refusal has shown, if that is less. Another device may be watching too.
   * Forgotten when nobody reads.
   */
  #provenConnections = Number.POSITIVE_INFINITY;
  readonly #places = new Set<Place>();
  readonly #closedAtMs = new Map<Purpose, number>();
  readonly #waiting = new Set<() => void>();

  constructor(private readonly countedMs: number) {}

  allow(connections: number) {
    this.#connections = connections;
    this.#wakeUp();
  }

  /** How many connections are left for this purpose. Less important readers would give way. */
  freeFor(purpose: Purpose) {
    const rank = rankOf({ purpose });
    const taken = [...this.#places].filter((place) => rankOf(place) <= rank).length;
    return Math.min(this.#connections, this.#provenConnections) - taken;
  }

  /** True if the provider may still count the connection of a download or a probe. */
  get mayCountOthers() {
    return this.#hasClosedWithin(this.countedMs, ['download', 'probe']);
  }

  watch() {
    // Takes the place of a player that has just closed.
    const former = [...this.#places].find(({ closing }) => closing);
    if (former) this.#remove(former);
    return this.#enter('watching');
  }

  /**
   * Call it when the provider has refused a player. Interrupts the others, and
   * returns whether there were any.
   */
  makeWay() {
    const players = [...this.#places].filter(({ purpose }) => purpose === 'watching').length;
    if (players === this.#places.size) return false;
    this.#provenConnections = players;
    this.#interruptLesser('watching');
    return true;
  }

  /** Resolves when a download may read. Calls `onWait` if it has to wait. */
  async download(signal: AbortSignal, onWait: () => void) {
    if (this.freeFor('download') < 1) onWait();
    while (this.freeFor('download') < 1) await this.#change(signal);
    return this.#enter('download');
  }

  /**
   * Null when no connection is left. What has just closed does not count when the viewer
   * is `aboutToPlay` the stream.
   */
  probe({ aboutToPlay = false } = {}) {
    const closing = aboutToPlay ? [...this.#places].filter((place) => place.closing).length : 0;
    return this.freeFor('probe') + closing < 1 ? null : this.#enter('probe');
  }

  #enter(purpose: Purpose): Reader {
    const place: Place = { purpose, interruption: new AbortController() };
    this.#places.add(place);
    this.#interruptLesser(purpose);
    return {
      signal: place.interruption.signal,
      leave: () => this.#leave(place),
      leaveRefused: () => {
        this.#remove(place);
        const others = this.#places.size;
        if (others > 0) this.#provenConnections = others;
        return others > 0 || this.#hasClosedWithin(LONGEST_COUNTED_MS, PURPOSES);
      },
    };
  }

  /** Closes as many less important connections as there are too many. */
  #interruptLesser(purpose: Purpose) {
    const lesser = [...this.#places]
      .filter((other) => rankOf(other) > rankOf({ purpose }))
      .sort((a, b) => rankOf(b) - rankOf(a));
    for (const other of lesser.slice(0, Math.max(0, -this.freeFor('probe')))) {
      this.#close(other);
      other.interruption.abort();
    }
  }

  #leave(place: Place) {
    if (!this.#places.has(place) || place.closing) return;
    if (place.purpose !== 'watching') return this.#close(place);
    this.#closedAtMs.set(place.purpose, performance.now());
    place.closing = setTimeout(() => this.#remove(place), this.countedMs).unref();
  }

  #close(place: Place) {
    this.#closedAtMs.set(place.purpose, performance.now());
    this.#remove(place);
  }

  #remove(place: Place) {
    clearTimeout(place.closing);
    this.#places.delete(place);
    if (this.#places.size === 0) this.#provenConnections = Number.POSITIVE_INFINITY;
    this.#wakeUp();
  }

  #hasClosedWithin(milliseconds: number, purposes: readonly Purpose[]) {
    const closedAtMs = purposes.map((purpose) => this.#closedAtMs.get(purpose) ?? Number.NEGATIVE_INFINITY);
    return performance.now() - Math.max(...closedAtMs) < milliseconds;
  }

  /** Resolves when a place has become free, or the account allows another number of connections. */
  async #change(signal: AbortSignal) {
    signal.throwIfAborted();
    await new Promise<void>((resolve) => {
      this.#waiting.add(resolve);
      signal.addEventListener('abort', () => resolve(), { once: true });
    });
    signal.throwIfAborted();
  }

  #wakeUp() {
    for (const wakeUp of this.#waiting) wakeUp();
    this.#waiting.clear();
  }
}
