import { ChangeNotifier } from '#core/change_notifier.ts';

/** The steps of a cold start, each with the fraction of the progress bar at which it begins. */
export const COLD_START_STEPS = {
  session: 0.1,
  token: 0.18,
  profile: 0.28,
  playlists: 0.42,
  library: 0.66,
  personalData: 0.84,
  finalize: 0.94,
} as const;
export type ColdStartStep = keyof typeof COLD_START_STEPS;
const FIRST_SHARE = 0.06;

/** How far the start has come. While it is active, a return to the foreground has nothing to refresh. */
export class ColdStartProgress extends ChangeNotifier {
  #step: ColdStartStep | null = null;
  #reached = 0;
  #state: 'idle' | 'active' | 'done' = 'idle';

  get step() {
    return this.#step;
  }

  /** From 0 to 1. It never decreases during one start. */
  get reached() {
    return this.#reached;
  }

  get isActive() {
    return this.#state === 'active';
  }

  get isDone() {
    return this.#state === 'done';
  }

  begin() {
    this.#reached = FIRST_SHARE;
    this.#change('active', 'session');
  }

  setColdStartStep(step: ColdStartStep) {
    this.#change(this.#state, step);
  }

  markColdStartDone() {
    if (!this.isDone) this.#change('done', this.#step);
  }

  #change(state: 'idle' | 'active' | 'done', step: ColdStartStep | null) {
    this.#state = state;
    this.#step = step;
    this.#reached = state === 'done' ? 1 : Math.max(this.#reached, step ? COLD_START_STEPS[step] : 0);
    this.notifyListeners();
  }
}
