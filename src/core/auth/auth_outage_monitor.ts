import { ChangeNotifier } from '../change_notifier.ts';

/** Longer than the first pause after an outage, or it would never hold two. */
const WINDOW_MS = 60_000;

/** Whether the accounts are out of order: one lost answer does not say so yet, two in a short time do. */
export class AuthOutageMonitor extends ChangeNotifier {
  #outages: number[] = [];
  #degraded = false;

  get degraded() {
    return this.#degraded;
  }

  recordOutage() {
    const now = Date.now();
    this.#outages = [...this.#outages.filter((at) => now - at <= WINDOW_MS), now];
    if (this.#outages.length >= 2) this.markDegraded();
  }

  markDegraded() {
    this.#show(true);
  }

  recordGood() {
    this.#outages = [];
    this.#show(false);
  }

  #show(degraded: boolean) {
    if (this.#degraded === degraded) return;
    this.#degraded = degraded;
    this.notifyListeners();
  }
}
