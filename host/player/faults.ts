const ADDRESSES = /\b[a-z][a-z0-9+.-]*:\/\/\S+/gi;
const HOST_NAMES = /(?<=hostname )\S+?(?=:)/g;
/** Missing graphics cards are tried at each opening and harm nothing. */
const NOISE = /AVHWDeviceContext|vaapi|vdpau|cuda/i;
const BROKEN_OFF = /ends prematurely|reset by peer|timed out|Input\/output error|HTTP error/i;
const LINES_KEPT = 4;

/** Why a film does not play: libmpv itself says only "loading failed", the cause stands in its log. */
export class Faults {
  readonly #address: string;
  #lines: string[] = [];

  constructor(address: string) {
    this.#address = address;
  }

  note(line: string) {
    if (NOISE.test(line)) return;
    // Addresses carry passwords, and their numbers can look like an answer: "/live/403.ts".
    const text = line.replaceAll(this.#address, '…').replace(ADDRESSES, '…').replace(HOST_NAMES, '…');
    this.#lines = [...this.#lines.filter((other) => other !== text), text].slice(-LINES_KEPT);
  }

  get isBrokenOff() {
    return this.#lines.some((line) => BROKEN_OFF.test(line));
  }

  describe(objection: string) {
    return [...this.#lines, objection].join('; ');
  }
}
