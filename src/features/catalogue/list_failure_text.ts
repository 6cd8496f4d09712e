import type { i18n } from 'i18next';
import { deviceFailureKey } from '#core/net/failure_messages.ts';
import type { Failure, FailureCode } from '#platform/contract.ts';
import { AccountRefused } from './services/catalogue_source.ts';

/** The viewer can do something about these. */
const NETWORK: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

/**
 * Why a list of the playlist failed to load. The backend is asked last and only stands in for the provider,
 * so its own answer would blame the wrong one.
 */
export function listFailureText(texts: Pick<i18n, 't'>, failure: Failure | null) {
  if (failure instanceof AccountRefused) return texts.t('playlist.expired.title');
  const isOffline = failure !== null && NETWORK.has(failure.code);
  return texts.t(
    deviceFailureKey(failure) ?? (isOffline ? 'errors.connectionRetry' : 'playerControls.providerSilent'),
  );
}
