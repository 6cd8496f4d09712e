import { isYoungerThan } from '#core/days.ts';
import type { PlaylistStatus } from '#features/playlists';

/** For this long a response from the provider outweighs the backend's measurement. */
const RECENTLY_MS = 600_000;

interface Provider {
  /** The provider refuses this device. */
  blocked: boolean;
  /** Requests are paused after too many failures. */
  paused: boolean;
  lastSuccessAt: number | null;
}

/**
 * The status that the header shows. `isOwn` is true when it is the backend's status rather
 * than this device's finding.
 */
export function headerPlaylistStatus(
  own: PlaylistStatus | null,
  { blocked, paused, lastSuccessAt }: Provider,
  now = Date.now(),
): { status: PlaylistStatus | null; isOwn: boolean } {
  if (blocked) return { status: 'offline', isOwn: false };
  if (paused) return { status: 'warning', isOwn: false };
  const isReachable = lastSuccessAt !== null && isYoungerThan(RECENTLY_MS, lastSuccessAt, now);
  if (own === 'offline' && isReachable) return { status: 'online', isOwn: false };
  return { status: own, isOwn: true };
}

export const LIGHTS: Record<PlaylistStatus, string> = {
  online: 'var(--good-colour)',
  warning: 'var(--warning-colour)',
  offline: 'var(--error-colour)',
  pending: 'var(--muted-text-colour)',
  validating: 'var(--muted-text-colour)',
  maintenance: 'var(--muted-text-colour)',
};
