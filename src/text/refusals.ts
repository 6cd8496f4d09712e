/**
 * What a provider means by the error status of a stream. 'inUse': other viewers hold the connections that the
 * subscription has. 'login': the account may not watch at all. 'fault': nothing in particular.
 */
export type Refusal = 'inUse' | 'busy' | 'login' | 'missing' | 'refused' | 'fault';

const KNOWN: Readonly<Record<number, Refusal>> = {
  401: 'login',
  404: 'missing',
  408: 'fault',
  410: 'missing',
  425: 'fault',
  429: 'busy',
  458: 'inUse',
  503: 'busy',
  509: 'busy',
  512: 'refused',
  513: 'refused',
  551: 'missing',
};

/**
 * Some providers say 403 when all connections are taken. It counts as that only while one of ours may be
 * the reason.
 */
export function meaningOfRefusal(status: number, mayOursBeReason = false): Refusal {
  if (status === 403 && mayOursBeReason) return 'inUse';
  return KNOWN[status] ?? (status >= 400 && status < 500 ? 'refused' : 'fault');
}
