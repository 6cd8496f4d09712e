import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Finds out when the first picture is there. */
export class VideoReadiness implements PlayerPart {
  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { engine } = this.page;
    // Either can come first.
    const look = () => {
      const { isBuffering, size } = engine.state;
      if (!isBuffering && size.width > 0) this.page.show({ isVideoReady: true });
    };
    this.page.hear(engine.buffering, look);
    this.page.hear(engine.size, look);
  }
}
