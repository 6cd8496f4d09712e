import { ChangeNotifier } from '#core/change_notifier.ts';
import { HOUR_MS } from '#core/days.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import { type FeatureSetting, featureById, isFeatureVisible } from '../services/feature_catalogue.ts';

export const FEATURE_HINTS = [
  'liveQuality',
  'autoplayNext',
  'xray',
  'moodRoulette',
  'sync',
  'tvLongPress',
] as const;
export type FeatureHintId = (typeof FEATURE_HINTS)[number];

interface ShownHint {
  readonly id: FeatureHintId;
  /** Shows the feature where the hint appeared. Without it, the hint's button opens the feature's page. */
  readonly show: (() => void) | undefined;
}

/** A television's hint has no buttons and leaves after this time. */
export const TV_HINT_MS = 6000;

/** One hint is enough for an evening. */
const REST_MS = 12 * HOUR_MS;

/** Shows each hint once per installation, and one at a time. */
export class FeatureHintsStore extends ChangeNotifier {
  #current: ShownHint | null = null;
  /** The first request made while no hint could be shown. */
  #waiting: ShownHint | null = null;
  #isLive = false;
  #isHeld = false;
  /** The viewer has left the page that the current hint is about. */
  #isAway = false;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly usage: Pick<FeatureUsageTracker, 'hintsShown' | 'lastHintAt' | 'markHintShown'>,
    private readonly setting: FeatureSetting,
  ) {
    super();
  }

  get current() {
    return this.#isHeld || this.#isAway ? null : this.#current;
  }

  /**
   * A request made while another hint is shown, or in the hours after it, is dropped, and may be made again
   * later. The one after pairing a television cannot: it always comes.
   */
  maybeShowFeatureHint(id: FeatureHintId, show?: () => void) {
    if (this.#current?.id === id) return this.#setAway(false);
    const cannotComeAgain = id === 'sync';
    if (this.usage.hintsShown.has(id)) return;
    if (!cannotComeAgain && (this.#isResting || (this.#current && !this.#isAway))) return;
    if (!isFeatureVisible(featureById(id), this.setting)) return;
    if (!this.#isLive || this.#isHeld) {
      if (cannotComeAgain || !this.#waiting) this.#waiting = { id, show };
      return;
    }
    this.usage.markHintShown(id);
    clearTimeout(this.#timer);
    this.#current = { id, show };
    this.#isAway = false;
    if (this.setting.device.isTvDevice) this.#timer = setTimeout(() => this.dismissFeatureHint(), TV_HINT_MS);
    this.notifyListeners();
  }

  /** With an `id` only that hint, also if it has yet to be shown. */
  dismissFeatureHint(id?: FeatureHintId) {
    if (id && this.#waiting?.id === id) this.#waiting = null;
    if (id && this.#current?.id !== id) return;
    clearTimeout(this.#timer);
    this.#current = null;
    this.notifyListeners();
  }

  /** Hides the hint of a page that the viewer has left, until they return. */
  leavePage(id: FeatureHintId) {
    if (this.#current?.id === id) this.#setAway(true);
  }

  /** Called by the layer that shows the hints. Returns a function to call when it unmounts. */
  attachLayer() {
    this.#isLive = true;
    this.#showWaiting();
    return () => {
      this.#isLive = false;
    };
  }

  /** Hides the current hint and keeps new ones waiting. Returns a function that ends this. */
  hold() {
    this.#isHeld = true;
    this.notifyListeners();
    return () => {
      this.#isHeld = false;
      this.#showWaiting();
      this.notifyListeners();
    };
  }

  override dispose() {
    clearTimeout(this.#timer);
    super.dispose();
  }

  get #isResting() {
    return Math.abs(Date.now() - this.usage.lastHintAt) < REST_MS;
  }

  #setAway(isAway: boolean) {
    this.#isAway = isAway;
    this.notifyListeners();
  }

  #showWaiting() {
    const waiting = this.#waiting;
    this.#waiting = null;
    if (waiting) this.maybeShowFeatureHint(waiting.id, waiting.show);
  }
}
