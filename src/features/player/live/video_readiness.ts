import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const CHANNEL_START_MS = 20_000;
/** So far a stream has really moved on. */
const ADVANCE_SECONDS = 0.3;
const JUMP_SECONDS = 2;

/** Finds out when a stream is there: it has a picture, or it moves on, as radio does. */
export class VideoReadiness implements PlayerPart {
  #hasPicture = false;
  #hadPicture = false;
  #movedAt: number | null = null;
  #position: number | null = null;
  #reference: number | null = null;
  #stopWaiting = () => {};

  constructor(private readonly page: PlayerScreenState) {}

  /** Of this channel, however often it was opened since. */
  get hadPicture() {
    return this.#hadPicture;
  }
  /** By `performance.now()`; null until this opening has moved on. */
  get movedAt() {
    return this.#movedAt;
  }

  start() {
    const { engine } = this.page;
    // Either can come first.
    this.page.hear(engine.buffering, () => this.#look());
    this.page.hear(engine.size, () => this.#look());
    this.page.hear(engine.position, (position) => this.#follow(position));
  }

  beforeOpening() {
    const { launch, view } = this.page;
    // Otherwise the channel is only opened again, and whoever does that watches it too.
    if (!view.isReconnecting) this.#hadPicture = false;
    this.#hasPicture = false;
    this.#movedAt = null;
    this.#position = null;
    this.#reference = null;
    this.#stopWaiting();
    if (launch.isLive && !this.#hadPicture)
      this.#stopWaiting = this.page.after(CHANNEL_START_MS, () => this.#giveUp());
  }

  /** It will not come any more. */
  stopWaiting() {
    this.#stopWaiting();
  }

  #look() {
    const { isBuffering, size } = this.page.engine.state;
    if (!this.#hasPicture && !isBuffering && size.width > 0) this.#noticePicture();
  }

  #follow(position: number) {
    if (this.#position !== null && position > this.#position) this.#movedAt = performance.now();
    this.#position = position;
    if (this.#hasPicture) return;
    const advance = position - (this.#reference ?? Number.POSITIVE_INFINITY);
    if (advance < 0 || advance > JUMP_SECONDS) this.#reference = position;
    else if (advance >= ADVANCE_SECONDS && !this.page.engine.state.isBuffering) this.#noticePicture();
  }

  #noticePicture() {
    const { page } = this;
    this.#hasPicture = true;
    this.#hadPicture = true;
    this.#stopWaiting();
    if (!page.view.isVideoReady) page.show({ isVideoReady: true });
    // It came late, but it came.
    if (page.view.errorMessage !== null) page.show({ errorMessage: null });
  }

  #giveUp() {
    const { page } = this;
    if (page.view.errorMessage !== null) return;
    page.show({ isLoading: false, errorMessage: page.services.texts.t('playerControls.playbackError') });
  }
}
