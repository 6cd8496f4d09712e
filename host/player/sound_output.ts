import { existsSync, readdirSync } from 'node:fs';
import type { Player } from './player.ts';

/** All that libmpv knows on Linux, except JACK and the libraries that can lead to it. */
const WITHOUT_JACK = 'pipewire,pulse,alsa,sndio,oss';
const SHARED_MEMORY = '/dev/shm';

const FIRST_TRY_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/**
 * The value of libmpv's "ao" for a new player. Without a sound card libmpv tries JACK even if nothing runs
 * there, and JACK's library locks a database that all processes share. When a player is killed at that
 * moment, every later one hangs.
 */
export function soundSystems() {
  // JACK's server keeps its files there. Its clients leave only the database.
  const hasJack =
    existsSync(SHARED_MEMORY) && readdirSync(SHARED_MEMORY).some((name) => /^jack(?!_db)/.test(name));
  return hasJack ? '' : WITHOUT_JACK;
}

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
