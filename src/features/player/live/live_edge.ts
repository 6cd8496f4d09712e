import { createLog } from '#core/log.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const OFFER_MS = 10_000;
const LONG_PAUSE_SECONDS = 5;
const log = createLog('Player');

/** Play and pause. A channel resumes at the live edge; films and replays resume where they stopped. */
export class LiveEdge implements PlayerPart {
  #pausedAt: number | null = null;
  #stopOffer = () => {};

  constructor(private readonly page: PlayerScreenState) {}

  /** True when the viewer paused, so that a still picture is not mistaken for a stall. */
  get isPaused() {
    return this.#pausedAt !== null;
  }

  start() {
    if (this.page.isLive)
      this.page.listen(this.page.engine.playing, (isPlaying) => isPlaying && this.#noticePlaying());
  }

  togglePlayPause() {
    const { engine, isLive, view } = this.page;
    if (!isLive) return engine.togglePlay();
    // A stream that is being opened starts playing anyway.
    if (view.isLoading || view.isReconnecting) return;
    if (engine.state.isPlaying) {
      this.#pausedAt = Date.now();
      engine.pause();
    } else if (view.replay && !view.errorMessage) {
      this.#pausedAt = null;
      engine.play();
    } else {
      const pausedAt = this.#pausedAt ?? Date.now();
      const seconds = Math.floor((Date.now() - pausedAt) / 1000);
      if (this.resumeLiveEdge() && seconds > LONG_PAUSE_SECONDS)
        log(`Live resume after ${seconds}s pause → reopened at live edge`);
    }
  }

  /** Returns false when a channel is already being opened. */
  resumeLiveEdge() {
    const { view, parts } = this.page;
    if (view.isLoading || view.isReconnecting) return false;
    this.reset();
    parts.stallWatch.reset();
    this.page.show({ errorMessage: null });
    void parts.liveStream.openAgain();
    return true;
  }

  /** Returns to the live edge from a replay or from delayed playback. */
  goLive() {
    const { view, parts } = this.page;
    if (view.replay && view.channel) void parts.channels.switchChannel(view.channel);
    else if (view.isBehindLive) this.resumeLiveEdge();
  }

  /** Call before another stream is opened. */
  reset() {
    this.#pausedAt = null;
    this.#stopOffer();
    if (this.page.view.isBehindLive) this.page.show({ isBehindLive: false });
  }

  /** The small window resumes through the engine directly, which leaves the channel behind the live edge. */
  #noticePlaying() {
    if (this.#pausedAt === null) return;
    this.#pausedAt = null;
    if (this.page.view.replay) return;
    this.page.show({ isBehindLive: true });
    this.#stopOffer();
    this.#stopOffer = this.page.after(OFFER_MS, () => this.page.show({ isBehindLive: false }));
  }
}
