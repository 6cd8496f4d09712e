import { isPlaylistExpired, type Playlist } from './playlist.ts';

const HOUR_MS = 3_600_000;
/** From so many days on it is worth a word. */
const SOON_DAYS = 7;

/** Begun days count whole. Null when it has ended already, or nobody knows. */
function daysUntilExpiry(playlist: Pick<Playlist, 'expirationDate'>) {
  const left = Date.parse(playlist.expirationDate ?? '') - Date.now();
  if (Number.isNaN(left) || isPlaylistExpired(playlist)) return null;
  return Math.ceil(Math.trunc(left / HOUR_MS) / 24);
}

/** Null while there is nothing to worry about. */
export function expiryWarning(playlist: Pick<Playlist, 'expirationDate'>) {
  if (isPlaylistExpired(playlist)) return { kind: 'expired' } as const;
  const days = daysUntilExpiry(playlist);
  return days !== null && days <= SOON_DAYS ? ({ kind: 'soon', days } as const) : null;
}
