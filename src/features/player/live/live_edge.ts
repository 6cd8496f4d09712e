import { createLog } from '#core/log.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const OFFER_MS = 10_000;
const LONG_PAUSE_SECONDS = 5;
const log = createLog('Player');

/** Pause and play. A channel goes on with what is being sent now; films and replays go on where they were. */
export class LiveEdge implements PlayerPart {
  #pausedAt: number | null = null;
  #stopOffer = () => {};

  constructor(private readonly page: PlayerScreenState) {}

  /** Paused by the viewer: it stands still for a good reason. */
  get isPaused() {
    return this.#pausedAt !== null;
  }

  start() {
    if (this.page.launch.isLive)
      this.page.hear(this.page.engine.playing, (isPlaying) => isPlaying && this.#noticePlaying());
  }

  togglePlayPause() {
    const { engine, launch, view } = this.page;
    if (!launch.isLive) return engine.togglePlay();
    // What is being opened begins to play anyway.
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

  /** False when a channel is being opened anyway. */
  resumeLiveEdge() {
    const { launch, view, parts } = this.page;
    if (!launch.isLive || view.isLoading || view.isReconnecting) return false;
    this.reset();
    parts.stallWatch.reset();
    this.page.show({ errorMessage: null });
    void parts.liveStream.openAgain();
    return true;
  }

  /** Back from a replay, or from where a paused channel went on. */
  goLive() {
    const { view, parts } = this.page;
    if (view.replay && view.channel) void parts.channels.switchChannel(view.channel);
    else if (view.isBehindLive) this.resumeLiveEdge();
  }

  /** Something else is about to be opened. */
  reset() {
    this.#pausedAt = null;
    this.#stopOffer();
    if (this.page.view.isBehindLive) this.page.show({ isBehindLive: false });
  }

  /** Not everybody who plays asks us: the small window speaks to the engine. */
  #noticePlaying() {
    if (this.#pausedAt === null) return;
    this.#pausedAt = null;
    if (this.page.view.replay) return;
    this.page.show({ isBehindLive: true });
    this.#stopOffer();
    this.#stopOffer = this.page.after(OFFER_MS, () => this.page.show({ isBehindLive: false }));
  }
}
