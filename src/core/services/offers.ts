import type { ChangeNotifier } from '../change_notifier.ts';

/**
 * What the application can do with the active playlist on this device.
 * - `filmData`: people, X-Ray, trends, and trailers that the provider does not name
 * - `matches`: teams and match pages
 * - `agenda`: a calendar with releases or matches
 * - `replay`: past programmes of channels
 * - `pairing`, `sync`: other devices reach the account
 */
export type Offer =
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

/** Answers "can this playlist do that?" for whoever offers something. Notifies when an answer may differ. */
export interface Offers extends Pick<ChangeNotifier, 'subscribe'> {
  has(offer: Offer): boolean;
}
