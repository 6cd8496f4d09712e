/**
 * One self-contained behaviour of the player page, such as resuming or zapping. The page creates
 * its parts and calls these hooks. Anything started through `page.after`, `page.every` or
 * `page.listen` ends with the player.
 */
export interface PlayerPart {
  /** Called when the page is shown, just before its first stream is opened. */
  start?(): void;
  /** Called before every opening, including a reopening of the same stream. */
  beforeOpening?(): void;
  /**
   * Called after every opening, and when a list of episodes that came late says which one plays. What belongs to one
   * film or episode is looked up here.
   */
  episodeKnown?(): void;
  /** Called once per page, when playback first starts. */
  firstPlaying?(): void;
  /** Called when the window is about to close, or loads anew. What needs a timer from here on never happens. */
  windowCloses?(): void;
  /** Called when the player closes: with the page or, if the small window outlives that, with the window. */
  dispose?(): void;
}
