import { Failure, type FailureCode } from '#platform/contract.ts';

const ERROR_NAMES: Partial<Record<FailureCode, string>> = {
  dns: 'dns',
  format: 'not_api',
  protocol: 'socket',
  redirects: 'socket',
  refused: 'refused',
  reset: 'reset',
  socket: 'socket',
  timeout: 'timeout',
  tls: 'tls',
  unreachable: 'unreachable',
};

/** Names the kind of network error, as reports and diagnoses spell it. */
export const classifyNetworkError = (error: unknown) =>
  (error instanceof Failure && ERROR_NAMES[error.code]) || 'other';
