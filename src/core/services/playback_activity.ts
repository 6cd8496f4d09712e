import { ChangeNotifier } from '../change_notifier.ts';

/** Tracks whether something is playing, so that work that would disturb playback can wait. */
export class PlaybackActivity extends ChangeNotifier {
  readonly #players = new Set<object>();

  get isPlaying() {
    return this.#players.size > 0;
  }

  /** A player calls this when it opens, and the returned function when it closes. */
  begin() {
    const player = {};
    this.#players.add(player);
    this.notifyListeners();
    return () => {
      if (this.#players.delete(player)) this.notifyListeners();
    };
  }

  /** Runs `act` as soon as nothing is playing. Returns a function that cancels it. */
  whenIdle(act: () => void): () => void {
    if (!this.isPlaying) {
      act();
      return () => {};
    }
    const stop = this.subscribe(() => {
      if (this.isPlaying) return;
      stop();
      act();
    });
    return stop;
  }
}
