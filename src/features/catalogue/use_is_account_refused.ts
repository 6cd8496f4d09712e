import { useTranslation } from 'react-i18next';
import { hasSubscriptionEnded, usePlaylists } from '#features/playlists';
import { useNotifier } from '#kit/use_notifier.ts';
import { useCatalogue } from './catalogue_services.ts';

/**
 * Whether the provider refuses the account of the active playlist. Many answer an account that has ended with empty
 * lists, so that only the backend's check tells.
 */
export function useIsAccountRefused() {
  const isBlocked = useNotifier(useCatalogue().providerHealth, (health) => health.blocked);
  const hasEnded = useNotifier(
    usePlaylists().playlists,
    ({ activePlaylist }) => activePlaylist !== null && hasSubscriptionEnded(activePlaylist),
  );
  return isBlocked || hasEnded;
}

/** Why the details of a title have not come. */
export function useDetailFailureText() {
  const { t } = useTranslation();
  return t(useIsAccountRefused() ? 'playlist.expired.title' : 'providerReachability.detailFailed');
}
