import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import type { TouchActions, TouchSituation } from './touch_gestures.ts';

export type TapPlace = 'left' | 'centre' | 'right';

/** How long a tap waits for a second one. */
const CENTRE_WAIT_MS = 280;
const EDGE_WAIT_MS = 320;
/** Jumps that follow each other faster outrun the player. */
const LEAST_BETWEEN_JUMPS_MS = 280;
const JUMPS_WINDOW_MS = 2500;
const MOST_JUMPS = 3;

/** Tells single taps from double ones. */
export class TapSequence {
  readonly #situation: () => TouchSituation;
  readonly #actions: Pick<TouchActions, 'toggleControls' | 'seekByTaps' | 'resetZoom'>;
  #first: { place: TapPlace; timer: ReturnType<typeof setTimeout> } | null = null;
  #jumps: { place: TapPlace; at: number }[] = [];

  constructor(
    situation: () => TouchSituation,
    actions: Pick<TouchActions, 'toggleControls' | 'seekByTaps' | 'resetZoom'>,
  ) {
    this.#situation = situation;
    this.#actions = actions;
  }

  tap(place: TapPlace) {
    const isSecond = this.#first?.place === place;
    this.cancel();
    if (isSecond) return this.#tapTwice(place);
    // A centre tap shows the controls at once. When zoomed it waits instead, because the second tap of a
    // double tap would land on a button.
    const { areControlsShown, isZoomed } = this.#situation();
    const isAnswered = place === 'centre' && !areControlsShown && !isZoomed;
    if (isAnswered) this.#actions.toggleControls();
    const end = () => {
      this.#first = null;
      if (!isAnswered) this.#actions.toggleControls();
    };
    this.#first = { place, timer: setTimeout(end, place === 'centre' ? CENTRE_WAIT_MS : EDGE_WAIT_MS) };
  }

  cancel() {
    clearTimeout(this.#first?.timer);
    this.#first = null;
  }

  #tapTwice(place: TapPlace) {
    if (this.#situation().isZoomed) {
      mediumHaptic();
      this.#actions.resetZoom();
    } else if (place !== 'centre' && this.#mayJump(place)) {
      lightHaptic();
      this.#actions.seekByTaps(place);
    }
  }

  #mayJump(place: TapPlace) {
    const now = performance.now();
    this.#jumps = this.#jumps.filter(({ at }) => now - at <= JUMPS_WINDOW_MS);
    const times = this.#jumps.filter((jump) => jump.place === place).map(({ at }) => at);
    if (times.length >= MOST_JUMPS || now - (times.at(-1) ?? 0) < LEAST_BETWEEN_JUMPS_MS) return false;
    this.#jumps.push({ place, at: now });
    return true;
  }
}
