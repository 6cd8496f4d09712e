export interface PlaybackMoment {
  readonly isPlaying: boolean;
  readonly isBuffering: boolean;
  /** The channel has been seen at all. Until then waiting is no stall. */
  readonly hadPicture: boolean;
  readonly positionSeconds: number;
}
export type StallAction = 'none' | 'reopen' | 'fatal';

const FROZEN_LOOKS = 2;
const BUFFERING_LOOKS = 5;
export const MOST_REOPENINGS = 3;
/** Servers send some seconds at once and may then fall silent again: only what lasts longer counts as playing. */
const STEADY_LOOKS = 5;

/** Tells a stream that stands still from one that is paused or slow, by a look every two seconds. */
export class StallDetector {
  /** Of the last stall. */
  kind: 'buffering' | 'frozen' | null = null;
  /** Since the channel last played steadily. */
  reopenings = 0;
  #frozen = 0;
  #buffering = 0;
  #moving = 0;
  #position = 0;

  look({ isPlaying, isBuffering, hadPicture, positionSeconds }: PlaybackMoment): StallAction {
    const hasMoved = positionSeconds !== this.#position;
    this.#position = positionSeconds;
    if (isPlaying && !isBuffering && !hasMoved) {
      this.#buffering = 0;
      return ++this.#frozen < FROZEN_LOOKS ? 'none' : this.#escalate('frozen');
    }
    this.#frozen = 0;
    if (isPlaying && isBuffering)
      return !hadPicture || ++this.#buffering < BUFFERING_LOOKS ? 'none' : this.#escalate('buffering');
    this.#buffering = 0;
    if (isPlaying && ++this.#moving >= STEADY_LOOKS) this.reopenings = 0;
    return 'none';
  }

  #escalate(kind: 'buffering' | 'frozen'): StallAction {
    this.kind = kind;
    this.#moving = 0;
    this.#frozen = 0;
    this.#buffering = 0;
    return ++this.reopenings > MOST_REOPENINGS ? 'fatal' : 'reopen';
  }
}
