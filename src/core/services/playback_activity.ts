import { ChangeNotifier } from '../change_notifier.ts';

/** Whether something is being watched. What would disturb that, or slow it down, waits. */
export class PlaybackActivity extends ChangeNotifier {
  readonly #players = new Set<object>();

  get isPlaying() {
    return this.#players.size > 0;
  }

  /** For each player from its opening on; the answer is called when it closes. */
  begin() {
    const player = {};
    this.#players.add(player);
    this.notifyListeners();
    return () => {
      if (this.#players.delete(player)) this.notifyListeners();
    };
  }

  /** At once when nothing is watched. Called off by the answer. */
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
