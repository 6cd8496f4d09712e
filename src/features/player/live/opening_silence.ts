import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Some streams never report that they have loaded. */
const LONGEST_MS = 12_000;

/** Mutes the sound during a switch, to hide the tail of the old stream and the stutter of the new one. */
export class OpeningSilence {
  #stops: (() => void)[] = [];

  constructor(private readonly page: PlayerScreenState) {}

  begin() {
    this.#stopWaiting();
    this.page.engine.set('ao-mute', 'yes');
  }

  /** Unmutes and calls `onPlaying` when the stream that was just opened plays. */
  endWhenPlaying(onPlaying: () => void) {
    this.#stopWaiting();
    const { engine } = this.page;
    const end = () => {
      this.end();
      onPlaying();
    };
    let hasLoaded = false;
    let last: number | null = null;
    this.#stops = [
      this.page.listen(engine.buffering, (isBuffering) => {
        if (isBuffering) hasLoaded = true;
        else if (hasLoaded) end();
      }),
      // The first position only says where the stream is to begin.
      this.page.listen(engine.position, (position) => {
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
