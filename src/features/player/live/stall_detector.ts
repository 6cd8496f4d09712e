export interface PlaybackMoment {
  readonly isPlaying: boolean;
  readonly isBuffering: boolean;
  /** Buffering before the channel's first frame does not count as a stall. */
  readonly hadPicture: boolean;
  readonly positionSeconds: number;
}
export type StallAction = 'none' | 'reopen' | 'fatal';

const FROZEN_SAMPLES = 2;
const BUFFERING_SAMPLES = 5;
export const MOST_REOPENINGS = 3;
const PAUSES_AFTER_END_MS = [0, 1000, 2000, 4000];
/** Servers may send a few seconds in a burst and stop again, so only longer playback resets the count. */
const STEADY_SAMPLES = 5;

/** Distinguishes a stalled stream from a paused or slow one. Expects a sample every two seconds. */
export class StallDetector {
  /** The kind of the last stall. */
  kind: 'buffering' | 'frozen' | null = null;
  /** Counted since the channel last played steadily. */
  reopenings = 0;
  #ends = 0;
  #frozen = 0;
  #buffering = 0;
  #moving = 0;
  #position = 0;

  sample({ isPlaying, isBuffering, hadPicture, positionSeconds }: PlaybackMoment): StallAction {
    const hasMoved = positionSeconds !== this.#position;
    this.#position = positionSeconds;
    if (isPlaying && !isBuffering && !hasMoved) {
      this.#buffering = 0;
      return ++this.#frozen < FROZEN_SAMPLES ? 'none' : this.#escalate('frozen');
    }
    this.#frozen = 0;
    if (isPlaying && isBuffering)
      return !hadPicture || ++this.#buffering < BUFFERING_SAMPLES ? 'none' : this.#escalate('buffering');
    this.#buffering = 0;
    if (isPlaying && ++this.#moving >= STEADY_SAMPLES) {
      this.reopenings = 0;
      this.#ends = 0;
    }
    return 'none';
  }

  /** Counts a reopening. Returns false when there were too many since the channel last played steadily. */
  mayReopen() {
    this.#moving = 0;
    this.#frozen = 0;
    this.#buffering = 0;
    return ++this.reopenings <= MOST_REOPENINGS;
  }

  /** Returns how long to wait before reopening a stream that has ended, or null when that keeps happening. */
  pauseAfterEnd() {
    this.#moving = 0;
    return PAUSES_AFTER_END_MS[this.#ends++] ?? null;
  }

  #escalate(kind: 'buffering' | 'frozen'): StallAction {
    this.kind = kind;
    return this.mayReopen() ? 'reopen' : 'fatal';
  }
}
