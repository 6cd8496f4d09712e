import { useTranslation } from 'react-i18next';
import { deviceFailureKey } from '#core/net/failure_messages.ts';
import { useIsAccountRefused } from '#features/playlists';
import type { Failure, FailureCode } from '#platform/contract.ts';

/** The viewer can do something about these. */
const NETWORK: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

/**
 * Why a list of the playlist failed to load. The backend is asked last and only stands in for the provider,
 * so its own answer would blame the wrong one.
 */
export function useListFailureText(failure: Failure | null) {
  const { t } = useTranslation();
  // Often this is known only after the lists have failed.
  const isRefused = useIsAccountRefused();
  const isOffline = failure !== null && NETWORK.has(failure.code);
  return t(
    deviceFailureKey(failure) ??
      (isRefused
        ? 'playlist.expired.title'
        : failure?.code === 'list-refused'
          ? 'playlist.listRefused'
          : isOffline
            ? 'errors.connectionRetry'
            : 'playerControls.providerSilent'),
  );
}

/** Why the details of a title have not come. */
export function useDetailFailureText() {
  const { t } = useTranslation();
  return t(useIsAccountRefused() ? 'playlist.expired.title' : 'providerReachability.detailFailed');
}
