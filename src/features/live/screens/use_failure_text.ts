import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { FailureCode } from '#platform/contract.ts';
import { useLive } from '../live_services.ts';

/** The viewer can do something about these. */
const NETWORK: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

/** Returns a helpful message about why the channels failed to load. */
export function useFailureText() {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const code = useNotifier(liveTv, (live) => live.failure?.code);
  return t(code && NETWORK.has(code) ? 'errors.connectionRetry' : 'playerControls.providerSilent');
}
