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

/**
 * Leads to places of the application from everywhere: `destinations.open('liveTv')`. Asked for while no main shell is
 * shown, the last one is opened by the next shell.
 */
export class Destinations {
  #shell: OpenDestination | null = null;
  #pending: FeatureDestination | null = null;

  get hasShell() {
    return this.#shell !== null;
  }

  open(destination: FeatureDestination) {
    if (this.#shell) this.#shell(destination);
    else this.#pending = destination;
  }

  /** For the shell, once its first picture is drawn. The answer takes it away again. */
  registerShell(shell: OpenDestination) {
    this.#shell = shell;
    const pending = this.#pending;
    this.#pending = null;
    if (pending) shell(pending);
    return () => {
      if (this.#shell === shell) this.#shell = null;
    };
  }

  /** At sign-out: it was the wish of the user who left. */
  forget() {
    this.#pending = null;
  }
}
