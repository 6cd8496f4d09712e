import type { Player } from './player.ts';

const FIRST_TRY_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/** Opens the sound device again after it has disappeared, as when the sound server restarts. */
export class SoundOutput {
  readonly #player: Pick<Player, 'command'>;
  #hadDevice = false;
  #pauseMs = FIRST_TRY_MS;
  #timer?: NodeJS.Timeout;

  constructor(player: Pick<Player, 'command'>) {
    this.#player = player;
  }

  /** `driver` is libmpv's "current-ao": "null" when it found no device, and null while none is open. */
  follow(driver: string | null) {
    if (driver === null) return;
    clearTimeout(this.#timer);
    if (driver !== 'null') {
      this.#hadDevice = true;
      this.#pauseMs = FIRST_TRY_MS;
    } else if (this.#hadDevice) {
      this.#timer = setTimeout(() => this.reopen(), this.#pauseMs);
      this.#pauseMs = Math.min(2 * this.#pauseMs, LONGEST_PAUSE_MS);
    }
  }

  reopen() {
    void this.#player.command('ao-reload');
  }

  close() {
    clearTimeout(this.#timer);
  }
}
