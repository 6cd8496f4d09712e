/** Playback moves in smaller steps than this, also at double speed. */
const STEP_SECONDS = 3;
/** Some files can only be entered at key frames. */
const LANDING_SECONDS = 15;
const AT_TARGET_SECONDS = 1;
/** A place that nobody has chosen counts once it has been watched for this long. */
const STEADY_SECONDS = 60;

/**
 * Where the viewer is in a stream. It follows their seeks and steady playback. When an error or a server
 * throws playback to another place, such as the beginning or the end, it stays.
 */
export class ViewersPlace {
  #seconds: number;
  /** Where playback is to begin after an opening or a seek, until it has gone on from there. */
  #target: number | null;
  /** The player has not confirmed the seek yet, so its positions are still those from before. */
  #isSeeking = false;
  /** The place before the seek, for as long as there is a target. */
  #beforeSeek: number | null = null;
  #strayFrom: number | null = null;
  #last: number | null = null;

  /** `beforeSeek`: for a film that is opened again where the viewer has just jumped to. */
  constructor(openedAtSeconds: number, beforeSeek: number | null = null) {
    this.#seconds = openedAtSeconds;
    this.#target = openedAtSeconds;
    this.#beforeSeek = beforeSeek;
  }

  get seconds() {
    return this.#seconds;
  }
  /** Where the viewer has jumped from; null once playback has gone on since. */
  get beforeSeek() {
    return this.#beforeSeek;
  }

  /** The viewer seeks. */
  seek(toSeconds: number) {
    this.#beforeSeek ??= this.#seconds;
    this.#seconds = toSeconds;
    this.#target = toSeconds;
    this.#isSeeking = true;
    this.#strayFrom = null;
  }

  /** The last seek was in vain. */
  withdrawSeek() {
    this.#seconds = this.#beforeSeek ?? this.#seconds;
    this.#isSeeking = false;
    this.#beforeSeek = null;
  }

  /** The film ends before the place that was wanted. One that was opened there has only its beginning. */
  leaveMissingPlace() {
    const hasOther = this.#beforeSeek !== null || this.#target === null;
    if (hasOther) this.withdrawSeek();
    else this.#seconds = 0;
  }

  /** Call with every position of the player. */
  follow(seconds: number) {
    const isFirst = this.#last === null;
    const step = seconds - (this.#last ?? 0);
    this.#last = seconds;
    const isAtTarget = this.#target !== null && Math.abs(seconds - this.#target) < AT_TARGET_SECONDS;
    if (isAtTarget) this.#isSeeking = false;
    const reach = this.#target === null ? STEP_SECONDS : LANDING_SECONDS;
    // A stream that was opened without a place begins wherever it does.
    const isNear =
      (isFirst && this.#target === 0) || (!this.#isSeeking && Math.abs(seconds - this.#seconds) <= reach);
    if (!isNear) {
      if (this.#strayFrom === null || step < 0 || step > STEP_SECONDS) this.#strayFrom = seconds;
      if (seconds - this.#strayFrom < STEADY_SECONDS) return;
    }
    this.#seconds = seconds;
    this.#strayFrom = null;
    if (isAtTarget) return;
    this.#target = null;
    this.#isSeeking = false;
    this.#beforeSeek = null;
  }
}
