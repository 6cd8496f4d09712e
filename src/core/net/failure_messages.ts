import type { i18n } from 'i18next';
import { Failure, type FailureCode } from '#platform/contract.ts';
import { BackendRefusal } from './response_envelope.ts';

type Texts = Pick<i18n, 't' | 'exists'>;

const LOST_CONNECTION: ReadonlySet<FailureCode> = new Set([
  'dns',
  'protocol',
  'refused',
  'reset',
  'socket',
  'tls',
  'unreachable',
]);

const DEVICE_FAILURES = {
  closed: 'errors.hostAway',
  'disk-full': 'errors.diskFull',
  'no-player': 'errors.noPlayer',
  'old-player': 'errors.oldPlayer',
  'too-large': 'errors.playlistTooLarge',
} as const satisfies Partial<Record<FailureCode, string>>;

/** Returns the text key for a failure that lies with this device and not with a server, or null. */
export function deviceFailureKey(error: unknown) {
  const code = error instanceof Failure ? error.code : 'other';
  return code in DEVICE_FAILURES ? DEVICE_FAILURES[code as keyof typeof DEVICE_FAILURES] : null;
}

/** The failures that a viewer may be able to end, by looking after their connection. */
const NO_CONNECTION: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

/** Returns the text key that says why a list of the provider has not come. */
export function listFailureKey(failure: Failure | null) {
  const isOffline = failure !== null && NO_CONNECTION.has(failure.code);
  return (
    deviceFailureKey(failure) ?? (isOffline ? 'errors.connectionRetry' : 'playerControls.providerSilent')
  );
}

/** The text for an error code, of the backend or of `errorCodeOf`. */
function localizedErrorMessage(texts: Texts, code: string) {
  const key = `error.${code}`;
  return texts.exists(key) ? texts.t(key as 'error.INTERNAL_ERROR') : texts.t('error.INTERNAL_ERROR');
}

export function errorCodeOf(error: unknown) {
  if (error instanceof BackendRefusal && error.reason) return error.reason;
  const code = error instanceof Failure ? error.code : 'other';
  if (code === 'timeout') return 'REQUEST_TIMEOUT';
  return LOST_CONNECTION.has(code) ? 'NETWORK_UNREACHABLE' : 'INTERNAL_ERROR';
}

/** What to tell the viewer when a call of the backend failed. */
export function describeFailure(texts: Texts, error: unknown): string {
  if (error instanceof BackendRefusal) {
    if (error.status === 401) return texts.t('errors.sessionExpired');
    if (error.reason && texts.exists(`error.${error.reason}`))
      return localizedErrorMessage(texts, error.reason);
    return error.text ?? texts.t('errors.serverError');
  }
  const code = error instanceof Failure ? error.code : 'other';
  const deviceKey = deviceFailureKey(error);
  if (deviceKey) return texts.t(deviceKey);
  if (code === 'timeout') return texts.t('errors.timeoutError');
  if (code === 'format') return texts.t('errors.invalidFormat');
  if (LOST_CONNECTION.has(code)) return texts.t('errors.serverUnavailable');
  // Their messages are for the log.
  if (code === 'unavailable' || code === 'denied') return texts.t('errors.serverError');
  if (code === 'no-file' || code === 'unsupported') return texts.t('errors.unexpected');
  return texts.t('errors.connectionError', { error: error instanceof Error ? error.message : String(error) });
}
