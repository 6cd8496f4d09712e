import { createPlayer, type Handle } from './libmpv.ts';
import { takeEvents } from './libmpv_events.ts';

const ADDRESSES = /\b[a-z][a-z0-9+.-]*:\/\/\S+/gi;
const HOST_NAMES = /(?<=hostname )\S+?(?=:)/g;
/** Missing graphics cards are tried at each opening and harm nothing. */
const NOISE = /AVHWDeviceContext|vaapi|vdpau|cuda/i;
const BROKEN_OFF = /ends prematurely|reset by peer|timed out|Input\/output error|HTTP error/i;
const LINES_KEPT = 4;
const NETWORK_LINES_KEPT = 100;

/**
 * What ffmpeg says of connections. It speaks to the oldest instance of libmpv only, whichever film it opens, and to
 * none once that one is closed. This one never closes: create it first.
 */
export class NetworkLog {
  readonly #listener: Handle = createPlayer({ idle: 'yes' });
  #lines: string[] = [];
  #count = 0;

  /** How many lines there have been. */
  get end() {
    for (const event of takeEvents(this.#listener)) {
      if (event.name !== 'log-message') continue;
      this.#lines.push(event.text);
      this.#count++;
    }
    this.#lines = this.#lines.slice(-NETWORK_LINES_KEPT);
    return this.#count;
  }

  since(start: number) {
    const count = this.end - start;
    return count > 0 ? this.#lines.slice(-count) : [];
  }
}

/** Why a film does not play: libmpv itself says only "loading failed", the cause stands in its logs. */
export class Faults {
  readonly #address: string;
  readonly #log: NetworkLog;
  readonly #start: number;
  #ownLines: string[] = [];

  constructor(log: NetworkLog, address: string) {
    this.#address = address;
    this.#log = log;
    this.#start = log.end;
  }

  note(line: string) {
    this.#ownLines = [...this.#ownLines, line].slice(-LINES_KEPT);
  }

  get isBrokenOff() {
    return this.#log.since(this.#start).some((line) => BROKEN_OFF.test(line));
  }

  describe(error: string) {
    const lines = [...this.#log.since(this.#start), ...this.#ownLines, error]
      .filter((line) => !NOISE.test(line))
      // Addresses carry passwords, and their numbers can look like an answer: "/live/403.ts".
      .map((line) => line.replaceAll(this.#address, '…').replace(ADDRESSES, '…').replace(HOST_NAMES, '…'));
    return [...new Set(lines)].slice(-LINES_KEPT).join('; ');
  }
}
