import type { PlaylistStatus } from '#features/playlists';

/** So long an answer of the provider counts for more than what the backend has measured. */
const RECENTLY_MS = 600_000;

interface Provider {
  /** It refuses this device. */
  blocked: boolean;
  /** It gets a rest after too many failures. */
  paused: boolean;
  lastSuccessAt: number | null;
}

/** What the header shows of a playlist; `isOwn` when that is the backend's word and not this device's experience. */
export function headerPlaylistStatus(
  own: PlaylistStatus | null,
  { blocked, paused, lastSuccessAt }: Provider,
  now = Date.now(),
): { status: PlaylistStatus | null; isOwn: boolean } {
  if (blocked) return { status: 'offline', isOwn: false };
  if (paused) return { status: 'warning', isOwn: false };
  const isReachable = lastSuccessAt !== null && now - lastSuccessAt < RECENTLY_MS;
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
