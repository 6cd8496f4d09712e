import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import type { Point } from '../page/video_zoom.ts';
import { type TapPlace, TapSequence } from './tap_sequence.ts';

/** The state that decides what a gesture means. */
export interface TouchSituation {
  readonly isLive: boolean;
  readonly isLocked: boolean;
  readonly isZoomed: boolean;
  readonly areControlsShown: boolean;
  readonly hasError: boolean;
  readonly isXRayOpen?: boolean;
  /** The size of the surface. */
  readonly width: number;
  readonly height: number;
}
export interface TouchActions {
  toggleControls(): void;
  /** The locked screen was touched. */
  touchLocked(): void;
  seekByTaps(side: 'left' | 'right'): void;
  beginBoost(): void;
  endBoost(): void;
  /** Takes a positive or negative fraction of the whole range. */
  changeVolume(by: number): void;
  endVolumeChange(): void;
  zap(step: 1 | -1): void;
  beginPinch(focus: Point): void;
  updatePinch(focus: Point, scale: number): void;
  endPinch(): void;
  beginDrag(): void;
  updateDrag(by: Point): void;
  endDrag(): void;
  resetZoom(): void;
}

const TAP_MS = 400;
const LONG_PRESS_MS = 500;
const TAP_SLOP = 18;
const LEAST_PINCH = 1;
const ZAP_DISTANCE = 55;
/** The fraction of the height that takes the volume from silent to full. */
const VOLUME_TRAVEL = 0.4;
/** Browsers and systems take swipes from the very edge for themselves. */
const RIGHT_MARGIN = 12;

/** What the fingers on the surface are doing. */
type Phase =
  | { kind: 'touch'; at: number }
  | { kind: 'pinch'; startDistance: number; hasBegun: boolean }
  | { kind: 'drag'; last: Point }
  | { kind: 'boost' }
  | { kind: 'volume'; lastY: number }
  | { kind: 'zap' }
  /** The gesture has ended. Nothing more is recognised until all fingers are up. */
  | { kind: 'over' };

/** Recognises gestures from raw pointer events. */
export class TouchGestures {
  readonly #actions: TouchActions;
  readonly #situation: () => TouchSituation;
  readonly #taps: TapSequence;
  /** In the order in which they came down. */
  readonly #fingers = new Map<number, Point>();
  #start: Point = { x: 0, y: 0 };
  #phase: Phase = { kind: 'over' };
  #longPress: ReturnType<typeof setTimeout> | undefined;

  constructor(situation: () => TouchSituation, actions: TouchActions) {
    this.#situation = situation;
    this.#actions = actions;
    this.#taps = new TapSequence(situation, actions);
  }

  /** `isFirst` means that the device knows of no other finger. Times are event timestamps in milliseconds. */
  down(id: number, point: Point, at: number, isFirst: boolean) {
    // A finger can vanish without an event, under a system gesture, a dialog or the lock screen.
    if (isFirst && this.#fingers.size > 0) this.cancelAll();
    this.#fingers.set(id, point);
    if (this.#situation().isLocked) {
      this.#end();
      this.#actions.touchLocked();
      return;
    }
    if (this.#fingers.size > 1) {
      this.#taps.cancel();
      this.#beginPinch();
      return;
    }
    this.#start = point;
    this.#phase = { kind: 'touch', at };
    this.#longPress = setTimeout(() => this.#pressLong(), LONG_PRESS_MS);
  }

  move(id: number, point: Point) {
    if (!this.#fingers.has(id)) return;
    this.#fingers.set(id, point);
    if (this.#situation().isLocked) return this.#end();
    const phase = this.#phase;
    switch (phase.kind) {
      case 'touch':
        if (distance(this.#start, point) > TAP_SLOP) this.#beginMove(point);
        return;
      case 'pinch':
        return this.#pinch(phase);
      case 'drag':
        this.#actions.updateDrag({ x: point.x - phase.last.x, y: point.y - phase.last.y });
        phase.last = point;
        return;
      case 'volume':
        return this.#changeVolume(phase, point);
      case 'zap':
        return this.#zap(point);
    }
  }

  up(id: number, point: Point, at: number) {
    if (!this.#fingers.has(id)) return;
    const phase = this.#phase;
    const isTap = phase.kind === 'touch' && at - phase.at <= TAP_MS;
    this.#lift(id);
    if (isTap && !this.#situation().isLocked) this.#taps.tap(this.#placeOf(point));
  }

  /** Ends the finger's gesture without a tap. */
  cancel(id: number) {
    if (this.#fingers.has(id)) this.#lift(id);
  }

  cancelAll() {
    this.#fingers.clear();
    this.#end();
  }

  dispose() {
    this.cancelAll();
    this.#taps.cancel();
  }

  #lift(id: number) {
    this.#fingers.delete(id);
    if (this.#phase.kind !== 'pinch') {
      // A one-finger gesture ends when any finger lifts.
      return this.#end();
    }
    if (this.#fingers.size > 1) return this.#beginPinch();
    this.#end();
    const [left] = this.#fingers.values();
    if (left && this.#situation().isZoomed) this.#beginDrag(left);
  }

  #beginMove(point: Point) {
    clearTimeout(this.#longPress);
    const { isZoomed, areControlsShown, hasError, isLive, width } = this.#situation();
    if (isZoomed) return this.#beginDrag(point);
    this.#phase = { kind: 'over' };
    if (areControlsShown && !hasError) return;
    const isSideways = Math.abs(point.x - this.#start.x) > Math.abs(point.y - this.#start.y);
    if (isSideways) {
      if (!isLive) return;
      this.#phase = { kind: 'zap' };
      this.#zap(point);
    } else if (this.#start.x >= width / 2 && !hasError) {
      const phase = { kind: 'volume', lastY: this.#start.y } as const;
      this.#phase = phase;
      this.#changeVolume(phase, point);
    }
  }

  #zap({ x }: Point) {
    const way = x - this.#start.x;
    if (Math.abs(way) <= ZAP_DISTANCE) return;
    this.#phase = { kind: 'over' };
    mediumHaptic();
    this.#actions.zap(way > 0 ? -1 : 1);
  }

  #changeVolume(phase: Extract<Phase, { kind: 'volume' }>, { y }: Point) {
    this.#actions.changeVolume((phase.lastY - y) / (VOLUME_TRAVEL * this.#situation().height));
    phase.lastY = y;
  }

  #pressLong() {
    const { isLive, isLocked, isZoomed, areControlsShown, hasError } = this.#situation();
    if (this.#phase.kind !== 'touch' || isLive || isLocked || isZoomed || areControlsShown || hasError)
      return;
    this.#phase = { kind: 'boost' };
    mediumHaptic();
    this.#actions.beginBoost();
  }

  #beginDrag(last: Point) {
    this.#phase = { kind: 'drag', last };
    this.#actions.beginDrag();
  }

  /** Also restarts the pinch when a finger joins or leaves, so that the picture does not jump. */
  #beginPinch() {
    this.#end();
    const phase = { kind: 'pinch', startDistance: 0, hasBegun: false } as const;
    this.#phase = phase;
    this.#pinch(phase);
  }

  #pinch(phase: Extract<Phase, { kind: 'pinch' }>) {
    const [one, other] = [...this.#fingers.values()] as [Point, Point];
    const apart = distance(one, other);
    if (apart < LEAST_PINCH) return;
    const focus = { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2 };
    if (phase.hasBegun) return this.#actions.updatePinch(focus, apart / phase.startDistance);
    phase.startDistance = apart;
    phase.hasBegun = true;
    this.#actions.beginPinch(focus);
  }

  #end() {
    clearTimeout(this.#longPress);
    const phase = this.#phase;
    this.#phase = { kind: 'over' };
    if (phase.kind === 'boost') this.#actions.endBoost();
    if (phase.kind === 'volume') this.#actions.endVolumeChange();
    if (phase.kind === 'drag') this.#actions.endDrag();
    if (phase.kind === 'pinch' && phase.hasBegun) {
      lightHaptic();
      this.#actions.endPinch();
    }
  }

  #placeOf({ x }: Point): TapPlace {
    const { width, isLive, isZoomed, hasError, isXRayOpen } = this.#situation();
    if (isLive || isZoomed || hasError) return 'centre';
    // X-Ray's buttons cover the edge strips, so wider zones take their place.
    if (isXRayOpen) return x < 0.36 * width ? 'left' : x > 0.64 * width ? 'right' : 'centre';
    const edge = edgeStripWidth(width);
    return x < edge ? 'left' : x > width - edge - RIGHT_MARGIN ? 'right' : 'centre';
  }
}

/** The width of the strips at the edges in which a double tap seeks. */
export const edgeStripWidth = (width: number) => Math.min(88, Math.max(60, 0.16 * width));

const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);
