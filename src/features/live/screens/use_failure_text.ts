import { useTranslation } from 'react-i18next';
import { deviceFailureKey } from '#core/net/failure_messages.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { FailureCode } from '#platform/contract.ts';
import { useLive } from '../live_services.ts';

/** The viewer can do something about these. */
const NETWORK: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

/** Returns a helpful message about why the channels failed to load. */
export function useFailureText() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const failure = useNotifier(liveTv, (live) => live.failure);
  const isOffline = failure !== null && NETWORK.has(failure.code);
  return t(
    deviceFailureKey(failure) ?? (isOffline ? 'errors.connectionRetry' : 'playerControls.providerSilent'),
  );
}
