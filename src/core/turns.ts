/** Runs tasks with the same name one after another, in the order in which they were queued. */
export class Turns {
  readonly #last = new Map<string, Promise<unknown>>();

  take<Result>(name: string, act: () => Promise<Result>): Promise<Result> {
    const turn = (this.#last.get(name) ?? Promise.resolve()).then(act);
    // The caller receives the failure; the next task runs regardless.
    const ended = turn.catch(() => {});
    this.#last.set(name, ended);
    void ended.then(() => this.#last.get(name) === ended && this.#last.delete(name));
    return turn;
  }
}
