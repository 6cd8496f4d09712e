import type { RealtimeTables } from '#core/net/realtime_tables.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

export interface SyncedList {
  readonly tables: readonly string[];
  reload(): Promise<unknown>;
  /** Until this time a change is probably this device's own echo, so its reload waits. */
  quietUntil?(): number;
}

const DEBOUNCE_MS = 500;

/** Reloads the personal lists when another device has changed them. */
export class RealtimeSync {
  readonly #timers = new Map<SyncedList, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly realtime: Pick<RealtimeTables, 'watch'>,
    private readonly lists: readonly SyncedList[],
  ) {}

  /** Does nothing if the signed-in user is subscribed already. */
  async subscribe() {
    await Promise.all(
      this.lists.flatMap((list) => {
        const schedule = () => this.#schedule(list, DEBOUNCE_MS);
        return list.tables.map((table) =>
          this.realtime.watch({ table, onChange: schedule, onReconnect: schedule }),
        );
      }),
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

  #schedule(list: SyncedList, delayMs: number) {
    clearTimeout(this.#timers.get(list));
    const reload = () => {
      const quietMs = (list.quietUntil?.() ?? 0) - Date.now();
      if (quietMs > 0) this.#schedule(list, quietMs);
      else void list.reload().catch(ignoreExpectedFailure);
    };
    this.#timers.set(list, setTimeout(reload, delayMs));
  }
}
