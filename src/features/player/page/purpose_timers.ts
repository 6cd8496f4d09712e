import type { PlayerScreenState } from './player_screen_state.ts';

/** Named timers of the page. Starting one cancels the previous timer of the same name. */
export class PurposeTimers {
  readonly #stops = new Map<string, () => void>();

  constructor(private readonly page: Pick<PlayerScreenState, 'after'>) {}

  after(purpose: string, milliseconds: number, act: () => void) {
    this.stop(purpose);
    this.#stops.set(purpose, this.page.after(milliseconds, act));
  }

  stop(purpose: string) {
    this.#stops.get(purpose)?.();
  }

  stopAll() {
    for (const stop of this.#stops.values()) stop();
  }
}
