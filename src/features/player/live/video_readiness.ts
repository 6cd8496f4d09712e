import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Finds out when the first picture is there. */
export class VideoReadiness implements PlayerPart {
  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { engine } = this.page;
    this.page.hear(engine.buffering, (isBuffering) => {
      if (!isBuffering && engine.state.size.width > 0) this.page.show({ isVideoReady: true });
    });
  }
}
