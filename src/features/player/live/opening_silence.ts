import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Some streams never tell that they have loaded. */
const LONGEST_MS = 12_000;

/** Nothing is heard while one stream takes the place of another: no rest of the old one, no stutter of the new one. */
export class OpeningSilence {
  #stops: (() => void)[] = [];

  constructor(private readonly page: PlayerScreenState) {}

  begin() {
    this.#stopWaiting();
    this.page.engine.set('ao-mute', 'yes');
  }

  /** For the stream just opened; `onHeard` is called when it plays. */
  endWhenPlaying(onHeard: () => void) {
    this.#stopWaiting();
    const { engine } = this.page;
    const end = () => {
      this.end();
      onHeard();
    };
    let hasLoaded = false;
    let last: number | null = null;
    this.#stops = [
      this.page.hear(engine.buffering, (isBuffering) => {
        if (isBuffering) hasLoaded = true;
        else if (hasLoaded) end();
      }),
      // One position may still be that of the stream before.
      this.page.hear(engine.position, (position) => {
        if (last !== null && position > last && !engine.state.isBuffering) end();
        else last = position;
      }),
      this.page.after(LONGEST_MS, end),
    ];
  }

  end() {
    this.#stopWaiting();
    this.page.engine.set('ao-mute', 'no');
  }

  #stopWaiting() {
    for (const stop of this.#stops) stop();
    this.#stops = [];
  }
}
