import { useTranslation } from 'react-i18next';
import { deviceFailureKey, listFailureKey } from '#core/net/failure_messages.ts';
import { useIsAccountRefused } from '#features/playlists';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Failure } from '#platform/contract.ts';
import { useCatalogue } from './catalogue_services.ts';

/**
 * Why a list of the playlist failed to load. The backend is asked last and only stands in for the provider,
 * so its own answer would blame the wrong one.
 */
export function useListFailureText(failure: Failure | null) {
  const { t } = useTranslation();
  // Often this is known only after the lists have failed.
  const isRefused = useIsAccountRefused();
  // Whoever refuses everything at the moment has probably been asked too much.
  const isServed = useNotifier(useCatalogue().providerHealth, (health) => health.hasServed);
  return t(
    deviceFailureKey(failure) ??
      (isRefused
        ? 'playlist.expired.title'
        : failure?.code === 'list-refused' && isServed
          ? 'playlist.listRefused'
          : listFailureKey(failure)),
  );
}

/** Why the details of a title have not come. */
export function useDetailFailureText() {
  const { t } = useTranslation();
  return t(useIsAccountRefused() ? 'playlist.expired.title' : 'providerReachability.detailFailed');
}
