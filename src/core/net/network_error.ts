import { Failure, type FailureCode } from '../../platform/contract.ts';

const WORDS: Partial<Record<FailureCode, string>> = {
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
/** The first that fits counts. */
const TEXTS: [sign: RegExp, word: string][] = [
  [/host lookup|nodename|no address associated|name or service not known/, 'dns'],
  [/handshake|certificate|tls/, 'tls'],
  [/refused/, 'refused'],
  [/reset|closed before/, 'reset'],
  [/timed out/, 'timeout'],
  [/unreachable/, 'unreachable'],
];

/** One word for why a server could not be asked, as reports and diagnoses carry it. */
export const classifyNetworkError = (error: unknown) =>
  (error instanceof Failure && WORDS[error.code]) || 'other';

/** The same for a network failure of which only the text is left. */
export function classifyNetworkText(text: string) {
  const lower = text.toLowerCase();
  return TEXTS.find(([sign]) => sign.test(lower))?.[1] ?? 'socket';
}
