import { ChangeNotifier } from '#core/change_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { PurposeTimers } from '../page/purpose_timers.ts';
import { hasXRayData } from './xray_sections.ts';

/** What X-Ray needs of `TouchControls`. */
interface XRayHost {
  readonly page: PlayerScreenState;
  readonly view: { readonly isLocked: boolean };
  readonly jumps: { readonly isScrubbing: boolean };
  showControls(): void;
  hold(): () => void;
}

const OPEN_AFTER_MS = 300;

/** Decides when the touch controls show the X-Ray pause screen. */
export class XRayPause extends ChangeNotifier {
  #releaseControls: (() => void) | null = null;
  #isDetailOpen = false;
  /** The viewer closed the screen during this pause, so it does not come back by itself. */
  #isDismissed = false;
  #hasPlayed = false;
  #triviaIndex = -1;
  readonly #timers: PurposeTimers;

  constructor(private readonly controls: XRayHost) {
    super();
    this.#timers = new PurposeTimers(controls.page);
  }

  get isOpen() {
    return this.#releaseControls !== null;
  }
  /** A character or the trivia fill a small screen, and the bottom controls make room. */
  get isDetailOpen() {
    return this.#isDetailOpen;
  }

  /** Goes up with each opening, so that each pause shows another "Did you know?" entry. */
  get triviaIndex() {
    return this.#triviaIndex;
  }

  /** Returns a function that disconnects it. */
  attach() {
    const { page } = this.controls;
    if (page.isLive) return () => {};
    let { xrayData: credits, isLoading: wasLoading } = page.view;
    const stops = [
      page.listen(page.engine.playing, (isPlaying) => this.#followPlaying(isPlaying)),
      // The viewer may have paused before the picture was there.
      page.listen(page.engine.buffering, (isBuffering) => !isBuffering && this.#followPause()),
      page.subscribe(() => {
        const { xrayData, errorMessage, isLoading } = page.view;
        // A film that loads again in the middle of a pause gets it back.
        if (errorMessage !== null || isLoading) this.#close();
        if (xrayData !== credits) this.#followPlaying(page.engine.state.isPlaying);
        if (wasLoading && !isLoading) this.#followPause();
        credits = xrayData;
        wasLoading = isLoading;
      }),
    ];
    this.#hasPlayed = page.engine.state.isPlaying;
    return () => {
      for (const stop of stops) stop();
      this.#timers.stopAll();
      this.#close();
    };
  }

  toggleXRay() {
    const { page, view } = this.controls;
    if (this.closeXRayIfOpen() || view.isLocked || !hasXRayData(page.view.xrayData)) return;
    page.engine.pause();
    this.#open();
  }

  /** For the viewer. Returns whether it was open. */
  closeXRayIfOpen() {
    const wasOpen = this.#close();
    if (wasOpen) this.#isDismissed = true;
    return wasOpen;
  }

  #close() {
    if (!this.#releaseControls) return false;
    this.#releaseControls();
    this.#releaseControls = null;
    this.controls.page.show({ isXRayOpen: false });
    this.setDetailOpen(false);
    return true;
  }

  setDetailOpen(isOpen: boolean) {
    this.#isDetailOpen = isOpen;
    this.notifyListeners();
  }

  #open() {
    this.#triviaIndex++;
    this.#releaseControls = this.controls.hold();
    this.controls.showControls();
    this.controls.page.show({ isXRayOpen: true });
    void this.controls.page.services.featureUsage.markFeatureUsed('xray');
    this.notifyListeners();
  }

  #followPlaying(isPlaying: boolean) {
    this.#timers.stop('open');
    if (isPlaying) {
      this.#close();
      this.#hasPlayed = true;
      this.#isDismissed = false;
    } else if (this.#hasPlayed) this.#timers.after('open', OPEN_AFTER_MS, () => this.#openOnPause());
  }

  #followPause() {
    if (!this.controls.page.engine.state.isPlaying) this.#followPlaying(false);
  }

  #openOnPause() {
    const { page, view, jumps } = this.controls;
    const { isBuffering, isCompleted } = page.engine.state;
    const { xrayData, errorMessage, isLoading } = page.view;
    const isViewersPause = !isBuffering && !isCompleted && !isLoading && !jumps.isScrubbing;
    const isAllowed = !this.isOpen && !this.#isDismissed && !view.isLocked && errorMessage === null;
    if (isViewersPause && isAllowed && xrayData?.cast.length) this.#open();
  }
}
