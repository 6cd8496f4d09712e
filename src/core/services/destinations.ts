import { ChangeNotifier } from '../change_notifier.ts';

/** The tabs of the main shell, in their order. */
export const MAIN_TABS = ['explorer', 'liveTv', 'movies', 'series', 'nextUp', 'monitoring'] as const;
export type MainTab = (typeof MAIN_TABS)[number];
/** Every place that the application can lead to by name. */
export type FeatureDestination =
  | MainTab
  | 'moodRoulette'
  | 'discover'
  | 'hiddenCategories'
  | 'languageSettings'
  | 'notificationsSettings'
  | 'profiles'
  | 'qualitySettings'
  | 'subtitlesSettings'
  | 'pairTv'
  | 'playlists'
  | 'downloads';

/** Shows a place: a tab after closing the pages above it, all else as a page of its own. */
export type OpenDestination = (destination: FeatureDestination) => void;

/** The explorer has just been asked for, and its screen has to be there. */
const EXPLORER_MS = 600;

/**
 * Leads to places of the application from everywhere: `destinations.open('liveTv')`. Asked for while no main shell is
 * shown, the last one is opened by the next shell.
 */
export class Destinations extends ChangeNotifier {
  #shell: OpenDestination | null = null;
  #pending: FeatureDestination | null = null;
  #moodRouletteRequests = 0;
  #moodRoulette: ReturnType<typeof setTimeout> | undefined;

  /** Is there a main shell to lie above? */
  get hasShell() {
    return this.#shell !== null;
  }

  /** Each one more asks the explorer to open the mood roulette. */
  get moodRouletteRequests() {
    return this.#moodRouletteRequests;
  }

  open(destination: FeatureDestination) {
    if (!this.#shell) {
      this.#pending = destination;
    } else if (destination === 'moodRoulette') {
      this.#shell('explorer');
      clearTimeout(this.#moodRoulette);
      this.#moodRoulette = setTimeout(() => {
        this.#moodRouletteRequests++;
        this.notifyListeners();
      }, EXPLORER_MS);
    } else {
      this.#shell(destination);
    }
  }

  /** For the shell that is shown. The answer takes it away again. */
  registerShell(shell: OpenDestination) {
    this.#shell = shell;
    const pending = this.#pending;
    this.#pending = null;
    if (pending) this.open(pending);
    this.notifyListeners();
    return () => {
      if (this.#shell !== shell) return;
      this.#shell = null;
      clearTimeout(this.#moodRoulette);
      this.notifyListeners();
    };
  }

  /** At sign-out: it was the wish of the user who left. */
  forget() {
    this.#pending = null;
  }

  override dispose() {
    clearTimeout(this.#moodRoulette);
    super.dispose();
  }
}
