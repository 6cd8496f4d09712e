import { createPlayer, type Handle } from './libmpv.ts';
import { isLogged, takeEvents } from './libmpv_events.ts';

const ADDRESSES = /\b[a-z][a-z0-9+.-]*:\/\/\S+/gi;
const HOST_NAMES = /(?<=hostname )\S+?(?=:)/g;
/** Harmless log lines: libmpv probes for missing graphics cards each time it opens a file. */
const NOISE = /AVHWDeviceContext|vaapi|vdpau|cuda/i;
const BROKEN_OFF = /ends prematurely|reset by peer|timed out|Input\/output error|HTTP error/i;
const REFUSED = /HTTP error 4\d\d/i;
const STATUS = /HTTP error (\d{3})/i;
/** The pieces that a channel lists at once. One of them can be missing. */
const MOST_REFUSED = 2;
/**
 * ffmpeg repeats a request up to four times. A line that ends with an error is about a connection that
 * broke off while the film was read. It counts only if nothing had arrived, because the server may
 * well answer the next request.
 */
const ASKED_AGAIN = /Will reconnect at (0 in|\d+ in \d+ second\(s\)\.?$)/;
const LINES_KEPT = 4;
const NETWORK_LINES_KEPT = 100;

interface NetworkLine {
  readonly text: string;
  readonly atMs: number;
  /** The player that caused the line; null if several had a file open. */
  readonly player: object | null;
}

/**
 * Collects ffmpeg's network log. ffmpeg sends it only to the oldest libmpv instance, and to none after that
 * one closes. This instance never closes and must be created first. The lines do not say which player they
 * are about, so that is known only while a single player has a file open.
 */
export class NetworkLog {
  readonly #listener: Handle = createPlayer({ idle: 'yes' });
  #lines: NetworkLine[] = [];
  #count = 0;
  readonly #players = new Set<object>();

  constructor() {
    // Otherwise the lines are read, and printed, only after a failure.
    if (isLogged) setInterval(() => this.#read(), 200);
  }

  /** Call it before the player opens a file. */
  addPlayer(player: object) {
    // The lines so far belong to the players so far.
    this.#read();
    this.#players.add(player);
  }
  /** Call it after the player has closed its file. */
  removePlayer(player: object) {
    this.#read();
    this.#players.delete(player);
  }

  /** The number of lines logged so far. */
  get end() {
    this.#read();
    return this.#count;
  }

  since(start: number) {
    const count = this.end - start;
    return count > 0 ? this.#lines.slice(-count) : [];
  }

  #read() {
    const [player = null] = this.#players.size === 1 ? this.#players : [];
    for (const event of takeEvents(this.#listener)) {
      if (event.name !== 'log-message') continue;
      this.#lines.push({ text: event.text, atMs: performance.now(), player });
      this.#count++;
    }
    this.#lines = this.#lines.slice(-NETWORK_LINES_KEPT);
  }
}

/** Finds out why playback failed. libmpv itself reports only "loading failed"; the cause is in its logs. */
export class Faults {
  readonly #address: string;
  readonly #log: NetworkLog;
  readonly #player: object;
  readonly #start: number;
  #ownLines: string[] = [];

  constructor(log: NetworkLog, player: object, address: string) {
    this.#address = address;
    this.#log = log;
    this.#player = player;
    this.#start = log.end;
  }

  note(line: string) {
    this.#ownLines = [...this.#ownLines, line].slice(-LINES_KEPT);
  }

  /** Ask only about a file that ended early, because lines that may be about another player count too. */
  get isBrokenOff() {
    return this.#log.since(this.#start).some(({ text }) => BROKEN_OFF.test(text));
  }

  /** The HTTP status of the last refusal, if it is among the last lines of the log. */
  get status() {
    const network = this.#networkLines.slice(-LINES_KEPT).map(({ text }) => text);
    const statuses = [...network, ...this.#ownLines].map((line) => STATUS.exec(line)?.[1]);
    return Number(statuses.findLast(Boolean)) || undefined;
  }

  /** True for a channel in pieces that are all refused. ffmpeg would go on asking for new ones. */
  get isRefused() {
    return this.#networkLines.filter(({ text }) => REFUSED.test(text)).length > MOST_REFUSED;
  }

  /**
   * True for a film whose server has let a request time out since `sinceMs`. ffmpeg would go on asking for
   * over a minute. Its attempts after a refused connection take less time, and are worth waiting for.
   */
  isUnanswered(sinceMs: number, timeoutMs: number) {
    let askedMs = sinceMs;
    return this.#networkLines.some(({ text, atMs }) => {
      const waitedMs = atMs - askedMs;
      askedMs = Math.max(askedMs, atMs);
      return ASKED_AGAIN.test(text) && waitedMs >= timeoutMs;
    });
  }

  describe(error: string) {
    const lines = [...this.#networkLines.map(({ text }) => text), ...this.#ownLines, error]
      .filter((line) => !NOISE.test(line))
      // Addresses contain passwords, and their numbers can look like an HTTP status: "/live/403.ts".
      .map((line) => line.replaceAll(this.#address, '…').replace(ADDRESSES, '…').replace(HOST_NAMES, '…'));
    return [...new Set(lines)].slice(-LINES_KEPT).join('; ');
  }

  /** Without those that may be about another player. */
  get #networkLines() {
    return this.#log.since(this.#start).filter(({ player }) => player === this.#player);
  }
}
