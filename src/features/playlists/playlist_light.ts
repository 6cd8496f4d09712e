import { isYoungerThan } from '#core/days.ts';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { type PlaylistScreenServices, usePlaylists } from './playlist_services.ts';
import { type Playlist, type PlaylistStatus, subscriptionOf } from './services/playlist.ts';

/** For this long a response from the provider outweighs the backend's measurement. */
const RECENTLY_MS = 600_000;

interface Provider {
  /** The provider refuses this device. */
  blocked: boolean;
  /** Requests are paused after too many failures. */
  paused: boolean;
  lastSuccessAt: number | null;
}
interface PlaylistLight {
  readonly status: PlaylistStatus | null;
  /** False for a finding of this device, which the backend's figures do not describe. */
  readonly isOwn: boolean;
  /** The provider answers, but refuses the account. */
  readonly isRefused: boolean;
  readonly colour: string;
}

const COLOURS: Record<PlaylistStatus, string> = {
  online: 'var(--good-colour)',
  offline: 'var(--error-colour)',
  warning: 'var(--warning-colour)',
  pending: 'var(--pending-colour)',
  validating: 'var(--pending-colour)',
  maintenance: '#b794f6',
};

/** Shows how a playlist does, the same on every screen. Looks again while the playlist is being checked. */
export function usePlaylistLight(playlist: Playlist | null): PlaylistLight {
  const services = usePlaylists();
  const { playlists, providerHealth } = services;
  useNotifier(playlists, ({ activePlaylist }) => activePlaylist);
  useNotifier(providerHealth, ({ blocked, paused }) => `${blocked} ${paused}`);
  useAskAgain(playlists.checks);
  return lightOf(playlist, services);
}

/** Only of the active playlist's provider does this device know anything by itself. */
export function lightOf(
  playlist: Playlist | null,
  { playlists, providerHealth }: Pick<PlaylistScreenServices, 'playlists' | 'providerHealth'>,
): PlaylistLight {
  const own = playlist?.status ?? null;
  const isActive = playlist !== null && playlist.id === playlists.activePlaylist?.id;
  const { blocked, paused, lastSuccessAt } = providerHealth;
  const isRefused = (isActive && blocked) || (playlist !== null && subscriptionOf(playlist) === 'ended');
  const { status, isOwn } = isActive
    ? shownStatus(own, { blocked: isRefused, paused, lastSuccessAt })
    : { status: own, isOwn: true };
  return { status, isOwn, isRefused, colour: status ? COLOURS[status] : 'var(--muted-text-colour)' };
}

export function shownStatus(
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
