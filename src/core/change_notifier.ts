/** Notifies listeners that something changed. They read the new state themselves. */
export class ChangeNotifier {
  readonly #listeners = new Set<() => void>();
  #isDisposed = false;

  get isDisposed() {
    return this.#isDisposed;
  }

  /** Bound, so that it can be handed to `useSyncExternalStore`. */
  readonly subscribe = (listener: () => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  dispose() {
    this.#isDisposed = true;
    this.#listeners.clear();
  }

  protected notifyListeners() {
    for (const listener of [...this.#listeners]) listener();
  }
}
