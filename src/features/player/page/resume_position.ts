import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import { ViewersPlace } from './viewers_place.ts';

const AFTER_DURATION_MS = 1200;
const AFTER_OPENING_MS = 5000;
/** A position beyond this shows that the server honoured the start position. */
const FAR_ENOUGH_SECONDS = 10;

/**
 * Knows where the viewer is. Every reopened stream starts there, also after a crash, and this is what is
 * saved. The engine's position only says what the picture shows.
 */
export class ResumePosition implements PlayerPart {
  #place: ViewersPlace;
  #durationSeconds = 0;
  #isUnseekable = false;
  #openedAtSeconds = 0;

  constructor(private readonly page: PlayerScreenState) {
    this.#place = new ViewersPlace((page.vodLaunch?.startPositionMs ?? 0) / 1000);
  }

  get positionSeconds() {
    return this.#place.seconds;
  }
  /** 0 while it is unknown. Survives a crash of the player. */
  get durationSeconds() {
    return this.#durationSeconds;
  }

  start() {
    const { page } = this;
    const { engine } = page;
    page.listen(engine.seeks, (seconds) => this.#place.seek(seconds));
    page.listen(engine.position, (seconds) => {
      // Until the first frame it only says where the stream is to begin.
      if (page.view.isVideoReady) this.#place.follow(seconds);
    });
    page.listen(engine.duration, (seconds) => {
      if (seconds > 0) this.#durationSeconds = seconds;
    });
    page.listen(engine.seekRefusals, () => {
      this.#isUnseekable = true;
      this.#place.withdrawSeek();
    });
  }

  /** Where the stream was to begin. */
  get openedAtSeconds() {
    return this.#openedAtSeconds;
  }

  /** Whether the player has yet to show the place that the viewer has jumped to. */
  get isAfterJump() {
    return this.#place.beforeSeek !== null;
  }

  /** Call when the film turns out to end before the viewer's place. */
  leaveMissingPlace() {
    this.#place.leaveMissingPlace();
  }

  /** Call when another stream is opened. */
  beginAt(seconds: number) {
    this.#place = new ViewersPlace(seconds);
    this.#openedAtSeconds = seconds;
    this.#durationSeconds = 0;
    this.#isUnseekable = false;
  }

  openFirst() {
    this.openAt(this.page.launch.streamUrl, this.positionSeconds);
  }

  /** Opens the same film at the viewer's place. If that is missing there, too, they return to where they jumped from. */
  reopen(address: string) {
    const { seconds, beforeSeek } = this.#place;
    this.openAt(address, seconds);
    this.#place = new ViewersPlace(seconds, beforeSeek);
  }

  openAt(address: string, seconds: number) {
    if (!(seconds > 0)) return this.page.openStream(address);
    this.page.openStream(address, { startSeconds: seconds });
    this.#verify(seconds);
  }

  /** Some servers ignore the start position, but allow a seek. */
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
      if (!opening.isCurrent || engine.jumps !== jumps || this.#isUnseekable) return stop();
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
