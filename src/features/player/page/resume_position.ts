import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const AFTER_DURATION_MS = 1200;
const AFTER_OPENING_MS = 5000;
/** A position beyond this shows that the server honoured the start position. */
const FAR_ENOUGH_SECONDS = 10;

/** Resumes where the viewer left off, even with servers that ignore the start position. */
export class ResumePosition implements PlayerPart {
  #positionSeconds: number;

  constructor(private readonly page: PlayerScreenState) {
    this.#positionSeconds = (page.vodLaunch?.startPositionMs ?? 0) / 1000;
  }

  /** Where a reopened stream should start. Unlike the engine's position, it survives openings that fail. */
  get positionSeconds() {
    return this.#positionSeconds;
  }

  start() {
    const { page } = this;
    page.listen(page.engine.position, (seconds) => {
      if (page.view.isVideoReady) this.#positionSeconds = seconds;
    });
  }

  openFirst() {
    this.openAt(this.page.launch.streamUrl, this.#positionSeconds);
  }

  openAt(address: string, seconds: number) {
    this.#positionSeconds = seconds;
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
      // The viewer has seeked or opened another stream in the meantime.
      if (!opening.isCurrent || engine.jumps !== jumps) return stop();
      // There is no position yet to judge by.
      if (engine.state.isBuffering) return;
      stop();
      const { positionSeconds } = engine.state;
      if (positionSeconds < FAR_ENOUGH_SECONDS && positionSeconds < seconds / 2) engine.seek(seconds);
    };
    const checkSoon = () => void stops.push(page.after(AFTER_DURATION_MS, check));
    stops.push(
      page.listen(engine.duration, (duration) => duration > 0 && checkSoon()),
      page.listen(engine.buffering, (isBuffering) => !isBuffering && checkSoon()),
      page.after(AFTER_OPENING_MS, check),
    );
  }
}
