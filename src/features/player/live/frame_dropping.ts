import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const SETTLED_MS = 3000;

/**
 * A channel shows every frame while it starts. Once it has settled, a slow device may drop frames to keep up.
 */
export class FrameDropping implements PlayerPart {
  #stop: (() => void) | null = null;

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { engine, isLive } = this.page;
    if (!isLive) return;
    this.page.listen(engine.buffering, (isBuffering) => {
      if (!isBuffering) this.#stop ??= this.page.after(SETTLED_MS, () => engine.set('framedrop', 'vo'));
    });
  }

  beforeOpening() {
    if (!this.#stop) return;
    this.#stop();
    this.#stop = null;
    this.page.engine.set('framedrop', 'no');
  }
}
