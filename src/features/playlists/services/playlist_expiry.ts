import { HOUR_MS } from '#core/days.ts';
import { type Subscription, subscriptionOf } from './playlist.ts';

/** A warning is shown this many days before the expiry. */
const SOON_DAYS = 7;

/** Rounds up to whole days. Returns null when the playlist has no expiry date. */
function daysUntilExpiry({ expirationDate }: Subscription) {
  const left = Date.parse(expirationDate ?? '') - Date.now();
  if (Number.isNaN(left)) return null;
  return Math.ceil(Math.trunc(left / HOUR_MS) / 24);
}

/** Returns null unless the playlist expires soon. */
export function expiryWarning(playlist: Subscription) {
  if (subscriptionOf(playlist) !== 'runs') return { kind: 'expired' } as const;
  const days = daysUntilExpiry(playlist);
  return days !== null && days <= SOON_DAYS ? ({ kind: 'soon', days } as const) : null;
}
