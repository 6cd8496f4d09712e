import { ChangeNotifier } from '../change_notifier.ts';
import { isYoungerThan, MINUTE_MS } from '../days.ts';

/** Must exceed the first back-off pause, or two failures could never fall inside it. */
const WINDOW_MS = MINUTE_MS;

/** Tracks whether the accounts service is down. One failed request is not enough; two in a short time are. */
export class AuthOutageMonitor extends ChangeNotifier {
  #outages: number[] = [];
  #degraded = false;

  get degraded() {
    return this.#degraded;
  }

  recordOutage({ isCertain = false } = {}) {
    const now = Date.now();
    this.#outages = [...this.#outages.filter((at) => isYoungerThan(WINDOW_MS, at, now)), now];
    if (isCertain || this.#outages.length >= 2) this.#show(true);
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
