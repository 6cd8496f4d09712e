import { setTimeout as pause } from 'node:timers/promises';
import type { FilmDatabase } from './film_database.ts';

/** Longer than the database usually takes. Its absence must not keep the home away. */
const WAIT_MS = 2000;

/**
 * Whether the film database refuses the user's key, which one request at the start tells. A refused key means no
 * film data until the next start. A database that does not answer has refused nothing.
 */
export class FilmKey {
  /** Resolves when the database has answered, or cannot be reached. Never rejects. */
  readonly refusal: Promise<boolean>;
  readonly #known: Promise<unknown>;
  #isRefused = false;

  constructor(database?: Pick<FilmDatabase, 'refusesKey'>) {
    this.refusal = database?.refusesKey() ?? Promise.resolve(false);
    void this.refusal.then((isRefused) => {
      this.#isRefused = isRefused;
    });
    this.#known = Promise.race([this.refusal, pause(WAIT_MS, undefined, { ref: false })]);
  }

  get isRefused() {
    return this.#isRefused;
  }

  /** For answers that depend on the key. Resolves two seconds after the start at the latest. */
  async known() {
    await this.#known;
  }
}
