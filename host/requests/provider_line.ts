import type { StreamAccount } from '#platform/contract.ts';
import { meaningOfRefusal, type Refusal } from '#text/refusals.ts';
import { COUNTED_MS } from '#text/stream_login.ts';

/** A few providers count a closed connection for this long. */
const LONGEST_COUNTED_MS = 60_000;
const SHORTEST_PAUSE_MS = 200;
const LONGEST_PAUSE_MS = 2000;

/** Who reads, the most important first. */
const PURPOSES = ['watching', 'download', 'probe'] as const;
type Purpose = (typeof PURPOSES)[number];
const rankOf = ({ purpose }: Pick<Place, 'purpose'>) => PURPOSES.indexOf(purpose);

/** Holds one of an account's connections. */
export interface Reader {
  /** Aborted when somebody more important needs the connection. Close it then. */
  readonly signal: AbortSignal;
  leave(): void;
  /** Instead of `leave`, when no stream has been opened. */
  leaveUnused(): void;
  /** Instead of `leave`, when the provider has refused with this status. Returns what it means. */
  leaveRefused(status: number): Refusal;
}
/** The connection of a player. */
export interface Watching extends Reader {
  /** Call it when the stream has arrived. */
  noteArrival(): void;
  /**
   * Call it when the provider refuses the player. The others give way. Returns after how many milliseconds to
   * ask again, or null when no connection of ours can be the reason. `closedMsAgo` is the age of the last
   * connection that the player itself has closed for this stream.
   */
  pauseAfterRefusal(status: number, closedMsAgo?: number): number | null;
}
interface Place {
  readonly purpose: Purpose;
  readonly interruption: AbortController;
  /** 'refused' until the stream has arrived: then the provider has no connection to count. */
  state: 'unknown' | 'refused' | 'open';
  /** Set once the player has closed, while the provider may still count its connection. */
  closing?: NodeJS.Timeout;
}

/** One line for each account at a provider. */
export class ProviderLines {
  readonly #lines = new Map<string, ProviderLine>();

  constructor(private readonly countedMs = COUNTED_MS) {}

  /** Streams that belong to no account share the line of their server, which has no limit. */
  of(account: StreamAccount | undefined, address = '') {
    const server = URL.canParse(address) ? new URL(address).hostname : '';
    const key = account ? `account ${account.id}` : `server ${server}`;
    const line = this.#lines.get(key) ?? new ProviderLine(this.countedMs);
    this.#lines.set(key, line);
    const connections = account ? account.connections : Number.POSITIVE_INFINITY;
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
  #closedAtMs = Number.NEGATIVE_INFINITY;
  readonly #waiting = new Set<() => void>();

  constructor(private readonly countedMs: number) {}

  allow(connections: number) {
    this.#connections = connections;
    this.#wakeUp();
  }

  /** The provider may still count a stream that has just ended. */
  get msSinceClosed() {
    return performance.now() - this.#closedAtMs;
  }

  /** Whether a player of this machine reads, or has closed so recently that the provider may still count it. */
  get isWatched() {
    return [...this.#places].some(({ purpose }) => purpose === 'watching');
  }

  /** How many connections are left for this purpose. Less important readers would give way. */
  freeFor(purpose: Purpose) {
    const rank = rankOf({ purpose });
    const taken = [...this.#places].filter((place) => rankOf(place) <= rank).length;
    return Math.min(this.#connections, this.#provenConnections) - taken;
  }

  watch(): Watching {
    // Takes the place of a player that has just closed.
    const former = [...this.#places].find(({ closing }) => closing);
    if (former) this.#remove(former);
    const { place, reader } = this.#enter('watching');
    return {
      ...reader,
      noteArrival() {
        place.state = 'open';
      },
      pauseAfterRefusal: (status, closedMsAgo = Number.POSITIVE_INFINITY) => {
        if (place.state === 'unknown') place.state = 'refused';
        if (!['inUse', 'busy'].includes(meaningOfRefusal(status, true))) return null;
        this.#makeWay();
        const countedMs = Math.min(closedMsAgo, this.msSinceClosed);
        // The pauses grow with the time that has passed.
        return countedMs < this.countedMs
          ? Math.min(Math.max(countedMs, SHORTEST_PAUSE_MS), LONGEST_PAUSE_MS)
          : null;
      },
    };
  }

  /** Resolves when a download may read. Calls `onWait` if it has to wait. */
  async download(signal: AbortSignal, onWait: () => void) {
    if (this.freeFor('download') < 1) onWait();
    while (this.freeFor('download') < 1) await this.#change(signal);
    return this.#enter('download').reader;
  }

  /**
   * Null when no connection is left. What has just closed does not count when the viewer
   * is `aboutToPlay` the stream.
   */
  probe({ aboutToPlay = false } = {}) {
    const closing = aboutToPlay ? [...this.#places].filter((place) => place.closing).length : 0;
    return this.freeFor('probe') + closing < 1 ? null : this.#enter('probe').reader;
  }

  #enter(purpose: Purpose) {
    const place: Place = { purpose, interruption: new AbortController(), state: 'unknown' };
    this.#places.add(place);
    this.#interruptLesser(purpose);
    const reader: Reader = {
      signal: place.interruption.signal,
      leave: () => this.#leave(place),
      leaveUnused: () => this.#remove(place),
      leaveRefused: (status) => this.#leaveRefused(place, status),
    };
    return { place, reader };
  }

  /** For a player that the provider has refused, whatever the account is said to allow. */
  #makeWay() {
    const players = [...this.#places].filter(({ purpose }) => purpose === 'watching').length;
    if (players === this.#places.size) return;
    this.#provenConnections = players;
    this.#interruptLesser('watching');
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
    if (place.state !== 'refused') this.#closedAtMs = performance.now();
    place.closing = setTimeout(() => this.#remove(place), this.countedMs).unref();
  }

  #leaveRefused(place: Place, status: number) {
    const others = [...this.#places].filter((other) => other !== place).length;
    if (place.purpose === 'watching') {
      this.#leave(place);
      return meaningOfRefusal(status, others > 0);
    }
    this.#remove(place);
    const mayBeCounted = this.msSinceClosed < LONGEST_COUNTED_MS;
    const meaning = meaningOfRefusal(status, others > 0 || mayBeCounted);
    if (others > 0 && meaning === 'inUse') this.#provenConnections = others;
    return meaning;
  }

  #close(place: Place) {
    this.#closedAtMs = performance.now();
    this.#remove(place);
  }

  #remove(place: Place) {
    clearTimeout(place.closing);
    this.#places.delete(place);
    if (this.#places.size === 0) this.#provenConnections = Number.POSITIVE_INFINITY;
    this.#wakeUp();
  }

  /** Resolves when a place has become free, or the account allows another number of connections. */
  async #change(signal: AbortSignal) {
    signal.throwIfAborted();
    await new Promise<void>((resolve) => {
      const end = () => {
        this.#waiting.delete(end);
        signal.removeEventListener('abort', end);
        resolve();
      };
      this.#waiting.add(end);
      signal.addEventListener('abort', end);
    });
    signal.throwIfAborted();
  }

  #wakeUp() {
    for (const wakeUp of this.#waiting) wakeUp();
  }
}
