import type { PlayerScreenState } from './player_screen_state.ts';

const AFTER_DURATION_MS = 1200;
const AFTER_OPENING_MS = 5000;
/** Whoever is so far into the film was not sent back to its beginning. */
const FAR_ENOUGH_SECONDS = 10;
/** Channels tell their length late, or never. */
const LONGEST_WAIT_FOR_CHANNEL_MS = 3000;

/** Begins where the viewer left off, also with servers that always send a film from its beginning. */
export class ResumePosition {
  constructor(private readonly page: PlayerScreenState) {}

  openFirst() {
    const { streamUrl, isLive, startPositionMs = 0 } = this.page.launch;
    if (!isLive) return this.openAt(streamUrl, startPositionMs / 1000);
    this.page.openStream(streamUrl);
    if (startPositionMs > 0) this.#jumpWhenOpen(startPositionMs / 1000);
  }

  openAt(address: string, seconds: number) {
    if (!(seconds > 0)) return this.page.openStream(address);
    this.page.openStream(address, { startSeconds: seconds });
    this.#verify(seconds);
  }

  #verify(seconds: number) {
    const { page } = this;
    const { engine, opening } = page;
    const jumps = engine.jumps;
    const stops: (() => void)[] = [];
    const stop = () => {
      for (const end of stops) end();
    };
    const check = () => {
      // Somebody else has decided in the meantime: the viewer jumped, or watches something else.
      if (!opening.isCurrent || engine.jumps !== jumps) return stop();
      // There is no position yet to judge by.
      if (engine.state.isBuffering) return;
      stop();
      const { positionSeconds } = engine.state;
      if (positionSeconds < FAR_ENOUGH_SECONDS && positionSeconds < seconds / 2) engine.seek(seconds);
    };
    const checkSoon = () => void stops.push(page.after(AFTER_DURATION_MS, check));
    stops.push(
      page.hear(engine.duration, (duration) => duration > 0 && checkSoon()),
      page.hear(engine.buffering, (isBuffering) => !isBuffering && checkSoon()),
      page.after(AFTER_OPENING_MS, check),
    );
  }

  #jumpWhenOpen(seconds: number) {
    const { page } = this;
    const { engine, opening } = page;
    const jump = () => {
      stopListening();
      stopWaiting();
      if (opening.isCurrent) engine.seek(seconds);
    };
    const stopListening = page.hear(engine.duration, (duration) => duration > 0 && jump());
    const stopWaiting = page.after(LONGEST_WAIT_FOR_CHANNEL_MS, jump);
  }
}
