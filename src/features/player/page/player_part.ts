/**
 * A piece of the player page with a life of its own: it watches the stream, remembers tracks, zaps. The page makes it,
 * hands itself over and calls these. What it starts by `page.after`, `page.every` and `page.hear` ends with the page.
 */
export interface PlayerPart {
  /** The page stands on the screen; its first stream is opened right after. */
  start?(): void;
  /** Another stream, or the same one anew, is about to be opened: what belonged to the last one is over. */
  beforeOpening?(): void;
  /** Once for a page: something plays. */
  firstPlaying?(): void;
  /** The page is gone. The stream may play on in a small window. */
  dispose?(): void;
  /** The stream has ended for good. Comes after `dispose`. */
  release?(): void;
}
