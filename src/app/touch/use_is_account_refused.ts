import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';

/**
 * Whether the provider refuses the account of the active playlist. Many answer an account that has ended with empty
 * lists, so that only the backend's check tells.
 */
export function useIsAccountRefused() {
  const { playlists, providerHealth } = useServices();
  const isBlocked = useNotifier(providerHealth, (health) => health.blocked);
  const hasEnded = useNotifier(
    playlists,
    ({ activePlaylist: active }) =>
      active?.status === 'offline' && active.statusReason === 'subscription_expired',
  );
  return isBlocked || hasEnded;
}
