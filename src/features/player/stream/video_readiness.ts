import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const CHANNEL_START_MS = 20_000;
/** The longest that the intro covers a film. */
const FILM_START_MS = 30_000;
/** An advance of this size counts as playback; a step above `JUMP_SECONDS` is a seek. */
const ADVANCE_SECONDS = 0.3;
const JUMP_SECONDS = 2;

/** Detects when a stream has started: it shows a frame or, for radio, its position advances. */
export class VideoReadiness implements PlayerPart {
  #hasPicture = false;
  #hadPicture = false;
  #movedAt: number | null = null;
  #position: number | null = null;
  #reference: number | null = null;
  #stopWaiting = () => {};

  constructor(private readonly page: PlayerScreenState) {}

  /** Whether this channel has shown a frame, in this opening or before a reconnection. */
  get hadPicture() {
    return this.#hadPicture;
  }
  /** The `performance.now()` at which the position last advanced; null until it has in this opening. */
  get movedAt() {
    return this.#movedAt;
  }

  start() {
    const { engine } = this.page;
    // These events arrive in either order.
    this.page.listen(engine.buffering, () => this.#check());
    this.page.listen(engine.size, () => this.#check());
    this.page.listen(engine.position, (position) => this.#follow(position));
  }

  beforeOpening() {
    const { isLive, view } = this.page;
    // A reconnection is supervised by `StallWatch`, so it needs no start timeout.
    if (!view.isReconnecting) this.#hadPicture = false;
    this.#hasPicture = false;
    this.#movedAt = null;
    this.#position = null;
    this.#reference = null;
    this.#stopWaiting();
    if (!this.#hadPicture)
      this.#stopWaiting = this.page.after(isLive ? CHANNEL_START_MS : FILM_START_MS, () => this.#giveUp());
  }

  /** Cancels the start timeout. */
  stopWaiting() {
    this.#stopWaiting();
  }

  #check() {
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
    if (page.isLive) page.parts.channels.handlePicture();
    if (!page.view.isVideoReady) page.show({ isVideoReady: true });
    // A stream that starts after the timeout clears its error.
    if (page.view.errorMessage !== null) page.show({ errorMessage: null });
  }

  #giveUp() {
    const { page } = this;
    const { liveStream, vodStream } = page.parts;
    // Another stream is about to be opened, with a timeout of its own.
    if (page.view.errorMessage !== null || liveStream.isSearching || vodStream.isResolving) return;
    if (page.isLive && page.parts.channels.openNext(null)) return;
    page.show({ isLoading: false, errorMessage: page.services.texts.t('playerControls.playbackError') });
  }
}
