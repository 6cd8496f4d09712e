import { ChangeNotifier } from '../change_notifier.ts';

/**
 * What the application can do with the active playlist on this device.
 * - `titles`: films or series
 * - `filmData`: people, X-Ray, trends, and trailers that the provider does not name
 * - `matches`: teams and the pages of their matches
 * - `agenda`: a calendar of releases or matches
 * - `replay`: past programmes of channels
 * - `pairing`, `sync`: other devices reach the account
 */
export type Offer =
  | 'titles'
  | 'filmData'
  | 'matches'
  | 'agenda'
  | 'onlineSubtitles'
  | 'skipIntro'
  | 'replay'
  | 'downloads'
  | 'pairing'
  | 'sync'
  | 'pushes';

/**
 * Says what can be offered now. Whoever shows a way to one of these asks here, so that none leads nowhere.
 * Listeners are notified only when an answer has changed.
 */
export class Offers extends ChangeNotifier {
  #offered: ReadonlySet<Offer> = new Set();

  get offered() {
    return this.#offered;
  }

  has(offer: Offer) {
    return this.#offered.has(offer);
  }

  protected replace(offered: ReadonlySet<Offer>) {
    if (offered.size === this.#offered.size && [...offered].every((offer) => this.has(offer))) return;
    this.#offered = offered;
    this.notifyListeners();
  }
}
