/** Delivers one-off events. Lasting state belongs in a `ChangeNotifier`. */
export class EventStream<Event> {
  readonly #listeners = new Set<(event: Event) => void>();

  /** Returns a function that unsubscribes. */
  listen(listener: (event: Event) => void) {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  add(event: Event) {
    for (const listener of [...this.#listeners]) listener(event);
  }
}
