import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from './playlist_services.ts';
import { subscriptionOf } from './services/playlist.ts';

/**
 * Whether the provider refuses the account of the active playlist. Many answer an account that has ended with empty
 * lists, so that only the backend's check tells.
 */
export function useIsAccountRefused() {
  const { playlists, providerHealth } = usePlaylists();
  const isBlocked = useNotifier(providerHealth, (health) => health.blocked);
  const hasEnded = useNotifier(
    playlists,
    ({ activePlaylist }) => activePlaylist !== null && subscriptionOf(activePlaylist) === 'ended',
  );
  return isBlocked || hasEnded;
}

/** Why nothing comes from the active playlist, if its subscription has run out. */
export function useSubscriptionEndText() {
  const { t } = useTranslation();
  const subscription = useNotifier(
    usePlaylists().playlists,
    ({ activePlaylist }) => activePlaylist && subscriptionOf(activePlaylist),
  );
  return subscription === 'over' || subscription === 'ended' ? t('addPlaylist.diagnosis.expired') : null;
}
