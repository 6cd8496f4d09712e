import { ChangeNotifier } from '../change_notifier.ts';

/** The tabs of the main shell, in their order. */
export const MAIN_TABS = ['explorer', 'liveTv', 'movies', 'series', 'nextUp', 'monitoring'] as const;
export type MainTab = (typeof MAIN_TABS)[number];
/** Every place that the application can lead to by name. */
export type FeatureDestination =
  | MainTab
  | 'account'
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

/**
 * Opens a tab after closing the pages above it, and any other destination as a new page. On a television,
 * Back returns from a tab to `from`.
 */
export type OpenDestination = (destination: ShellDestination, from?: ShellDestination) => void;
/** The mood roulette is opened from the home, wherever that is. */
export type ShellDestination = Exclude<FeatureDestination, 'moodRoulette'>;

/** A main shell has a whole table of where each destination leads, or that it leads nowhere. */
export interface Shell {
  open: OpenDestination;
  /** Whether `open` would lead anywhere. */
  has(destination: ShellDestination): boolean;
}

/** Time for the home to appear after its tab was opened. */
const HOME_MS = 600;

/**
 * Opens a tab or settings page from anywhere: `destinations.open('liveTv')`. While no main shell is shown,
 * the last request is kept and opened by the next shell.
 */
export class Destinations extends ChangeNotifier {
  #shell: Shell | null = null;
  #pending: FeatureDestination | null = null;
  #moodRouletteRequests = 0;
  #moodRoulette: ReturnType<typeof setTimeout> | undefined;

  /** Whether a main shell is shown. */
  get hasShell() {
    return this.#shell !== null;
  }

  /** Whether the layout has this place for the active playlist. Before a shell is shown, nothing is left out. */
  has(destination: FeatureDestination) {
    return this.#shell?.has(destination === 'moodRoulette' ? 'explorer' : destination) ?? true;
  }

  /** A counter; each increment asks the home to open the mood roulette. */
  get moodRouletteRequests() {
    return this.#moodRouletteRequests;
  }

  open(destination: FeatureDestination, from?: ShellDestination) {
    if (!this.#shell) {
      this.#pending = destination;
    } else if (destination === 'moodRoulette') {
      this.#shell.open('explorer', from);
      clearTimeout(this.#moodRoulette);
      this.#moodRoulette = setTimeout(() => this.requestMoodRoulette(), HOME_MS);
    } else {
      this.#shell.open(destination, from);
    }
  }

  /** Opens the mood roulette at once, for callers beside a home that is already shown. */
  requestMoodRoulette() {
    this.#moodRouletteRequests++;
    this.notifyListeners();
  }

  /** Called by the shell that is shown. Returns a function that unregisters it. */
  registerShell(shell: Shell) {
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

  /** Drops the pending request at sign-out. */
  forget() {
    this.#pending = null;
  }

  override dispose() {
    clearTimeout(this.#moodRoulette);
    super.dispose();
  }
}
