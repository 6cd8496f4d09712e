import { COUNTED_MS } from '../requests/provider_line.ts';

/** Knows which server sent the last stream to this process, because that may still count the connection. */
export class LastUse {
  #host: string | null = null;
  #atMs = 0;

  /**
   * Call it when a stream from this address ends. Viewers of a playlist are counted from their last request.
   */
  note(address: string) {
    this.#host = hostOf(address);
    this.#atMs = performance.now();
  }

  mayCount(address: string) {
    return hostOf(address) === this.#host && performance.now() - this.#atMs < COUNTED_MS;
  }
}

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).hostname : null);
