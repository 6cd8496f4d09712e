import type { Preferences } from '#platform/platform.ts';
import { ChangeNotifier } from '../change_notifier.ts';
import { ignoreExpectedFailure } from './failure.ts';

const USED = 'features.used';
const HINTS = 'features.hintsShown';
const LAST_HINT = 'features.lastHintAt';
const SEEN_BUILD = 'features.whatsNewSeenBuild';
const INSTALL_BUILD = 'features.installBuild';
/** The build whose new features this version announces. */
export const NEWS_BUILD = 50;

/** What was already tried and shown on this device, so that screens point out only what is new. */
export class FeatureUsageTracker extends ChangeNotifier {
  /** The one opened last from the television's settings, which the profile picker closes. */
  openedFeature: string | null = null;
  readonly #preferences: Preferences;
  #usedFeatures: ReadonlySet<string>;
  #hintsShown: ReadonlySet<string>;
  #whatsNewSeenBuild: number;

  constructor(preferences: Preferences) {
    super();
    this.#preferences = preferences;
    this.#usedFeatures = new Set(preferences.getTexts(USED));
    this.#hintsShown = new Set(preferences.getTexts(HINTS));
    this.#whatsNewSeenBuild = preferences.getInteger(SEEN_BUILD) ?? 0;
  }

  get usedFeatures() {
    return this.#usedFeatures;
  }

  get hintsShown() {
    return this.#hintsShown;
  }

  get whatsNewSeenBuild() {
    return this.#whatsNewSeenBuild;
  }

  /** The build that was first installed, or 0 when it was not recorded. */
  get installBuild() {
    return this.#preferences.getInteger(INSTALL_BUILD) ?? 0;
  }

  /** Called at each start. A fresh installation shows nothing as new. */
  rememberInstallation(currentBuild: number) {
    if (this.installBuild !== 0 || currentBuild <= 0) return;
    this.#store(INSTALL_BUILD, currentBuild);
    this.#showSeenBuild(currentBuild);
  }

  markFeatureUsed(id: string) {
    if (this.#usedFeatures.has(id)) return;
    this.#usedFeatures = new Set(this.#usedFeatures).add(id);
    this.#store(USED, [...this.#usedFeatures]);
    this.notifyListeners();
  }

  /** In milliseconds since 1970; 0 before the first one. */
  get lastHintAt() {
    return this.#preferences.getInteger(LAST_HINT) ?? 0;
  }

  markHintShown(id: string) {
    this.#store(LAST_HINT, Date.now());
    if (this.#hintsShown.has(id)) return;
    this.#hintsShown = new Set(this.#hintsShown).add(id);
    this.#store(HINTS, [...this.#hintsShown]);
  }

  markWhatsNewSeen() {
    if (this.#whatsNewSeenBuild < NEWS_BUILD) this.#showSeenBuild(NEWS_BUILD);
  }

  #showSeenBuild(build: number) {
    this.#whatsNewSeenBuild = build;
    this.#store(SEEN_BUILD, build);
    this.notifyListeners();
  }

  /** If the write fails, a hint is merely shown twice. */
  #store(key: string, value: number | string[]) {
    void this.#preferences.set(key, value).catch(ignoreExpectedFailure);
  }
}
