import { leftOf } from '#core/days.ts';
import type { ReloadAfter } from './life_cycle.ts';
import type { Services } from './services.ts';
import { SUBJECT_OF_TABLE, type Subject } from './subjects.ts';

/** Several changes often follow each other, and the backend reports each of them to this device too. */
const DEBOUNCE_MS = 500;

/** Loads again what depends on something that the viewer has changed, on this device or another. */
export class Changes {
  readonly #timers = new Map<ReloadAfter, ReturnType<typeof setTimeout>>();

  constructor(private readonly services: Services) {}

  note(subject: Subject) {
    for (const dependent of this.services.lifeCycles.dependentsOf(subject))
      this.#schedule(dependent, DEBOUNCE_MS);
  }

  /** Listens to the account's devices. Does nothing if the signed-in user is subscribed already. */
  async subscribe() {
    await Promise.all(
      Object.entries(SUBJECT_OF_TABLE).map(([table, subjectOf]) =>
        this.services.realtime.watch({
          table,
          onChange: (row) => this.note(subjectOf(row)),
          // Whatever was reported meanwhile is lost, deletions included.
          onReconnect: () => this.note(subjectOf({})),
        }),
      ),
    );
  }

  /** Drops the waiting reloads. The subscriptions end with the session. */
  stop() {
    for (const timer of this.#timers.values()) clearTimeout(timer);
    this.#timers.clear();
  }

  dispose() {
    this.stop();
  }

  #schedule(dependent: ReloadAfter, delayMs: number) {
    const { services } = this;
    clearTimeout(this.#timers.get(dependent));
    const reload = () => {
      const { since, ms = 0 } = dependent.quiet ?? {};
      const leftMs = leftOf(ms, since?.(services) ?? 0);
      if (leftMs > 0) return this.#schedule(dependent, leftMs);
      this.#timers.delete(dependent);
      void services.lifeCycles.reload(dependent);
    };
    this.#timers.set(dependent, setTimeout(reload, delayMs));
  }
}
