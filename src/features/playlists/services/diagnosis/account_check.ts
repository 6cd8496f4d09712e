import { classifyNetworkError } from '#core/net/network_error.ts';
import { askWhole } from '#core/net/whole_answer.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, textOf, wholeNumberOf } from '#core/read_values.ts';
import { toFailure } from '#core/services/failure.ts';
import type { Http } from '#platform/platform.ts';
import { normalizeUrl } from '#provider/normalize_url.ts';
import { isPage } from '#text/answer_start.ts';
import { isRefusal, KnownPlayers, providerUserAgents } from '#text/provider_agents.ts';

const CHECK_MS = 8000;
const FALLBACK_MS = { least: 2000, most: 4000 };
const FALLBACK_BYTES = 512;

/** What an Xtream server says about an account, asked from this device. */
export interface XtreamAccountCheck {
  readonly ok: boolean;
  readonly banned: boolean;
  /** Why it cannot be used: "expired", "http_403", "network:dns" … */
  readonly errorCode: string | null;
  readonly expiresAt: Date | null;
  readonly serverProtocol: string | null;
  /** In the provider's own spelling. */
  readonly authStatus: string | null;
  readonly liveUrlFormat: 'm3u8' | 'ts';
  /** The M3U address of a server whose Xtream API is disabled. */
  readonly m3uFallbackUrl: string | null;
  readonly maxConnections: number | null;
}
export interface XtreamLogin {
  server: string;
  username: string;
  password: string;
}

const REFUSED: XtreamAccountCheck = {
  ok: false,
  banned: false,
  errorCode: null,
  expiresAt: null,
  serverProtocol: null,
  authStatus: null,
  liveUrlFormat: 'm3u8',
  m3uFallbackUrl: null,
  maxConnections: null,
};
const refusedWith = (errorCode: string, facts: Partial<XtreamAccountCheck> = {}) => ({
  ...REFUSED,
  ...facts,
  errorCode,
});

/** Never rejects. */
export async function checkXtreamAccount(
  http: Pick<Http, 'request'>,
  { server, ...login }: XtreamLogin,
  players = new KnownPlayers(),
): Promise<XtreamAccountCheck> {
  const [username, password] = [login.username.trim(), login.password.trim()];
  const base = normalizeUrl(server).replace(/\/+$/, '');
  if (!base || !username || !password) return refusedWith('empty_field');
  if (!URL.canParse(base) || !/^https?:$/.test(new URL(base).protocol)) return refusedWith('malformed_host');
  const startedAt = Date.now();
  const restMs = () => CHECK_MS - (Date.now() - startedAt);
  const ask = async (userAgent: string, path: string, timeoutMs: number, maxBytes?: number) => {
    const headers: [string, string][] = [['User-Agent', userAgent]];
    const question = { address: `${base}/${path}`, headers, ...(maxBytes && { maxBytes }) };
    const { status, text } = await askWhole(http, question, { timeoutMs });
    return { status, text, isPage: isPage(text) };
  };
  const account = new URLSearchParams({ username, password });
  try {
    const answer = await players.ask(base, (name) => ask(name, `player_api.php?${account}`, restMs()), {
      hasTime: () => restMs() > FALLBACK_MS.least,
    });
    if (answer.status === 200) return readAccount(answer.text);
    const errorCode = `http_${answer.status}`;
    if (!isRefusal(answer.status)) return refusedWith(errorCode);

    const timeoutMs = Math.min(Math.max(restMs(), FALLBACK_MS.least), FALLBACK_MS.most);
    const path = `get.php?${account}&type=m3u_plus`;
    const list = await ask(providerUserAgents[0], path, timeoutMs, FALLBACK_BYTES).catch(toFailure);
    const isList = 'text' in list && list.status === 200 && list.text.includes('#EXTM3U');
    return refusedWith(errorCode, { m3uFallbackUrl: isList ? `${base}/${path}` : null });
  } catch (error) {
    const word = classifyNetworkError(toFailure(error));
    return refusedWith(word === 'timeout' ? word : `network:${word}`);
  }
}

/** Whether the server rejected the login. */
export const isLoginRefused = (errorCode: string | null | undefined) =>
  ['banned', 'auth_failed', 'http_401'].includes(errorCode ?? '');

function readAccount(text: string): XtreamAccountCheck {
  if (text.trim() === '') return refusedWith('empty_body');
  const answer = parseJson(text);
  if (!isObject(answer)) return refusedWith('malformed_response');
  const account = answer.user_info;
  if (!isObject(account)) return refusedWith('no_user_info');

  const authStatus = textOf(account.status);
  const status = authStatus?.toLowerCase() ?? '';
  if (status === 'banned' || status === 'disabled') return refusedWith('banned', { banned: true });
  const seconds = wholeNumberOf(account.exp_date);
  const expiresAt = seconds ? new Date(seconds * 1000) : null;
  if (String(account.auth) !== '1' && status !== 'active') {
    const isExpired = status === 'expired' || (expiresAt !== null && expiresAt.getTime() < Date.now());
    return isExpired
      ? refusedWith('expired', { expiresAt, authStatus })
      : refusedWith('auth_failed', { authStatus });
  }
  const connections = wholeNumberOf(account.max_connections) ?? 0;
  return {
    ...REFUSED,
    ok: true,
    expiresAt,
    serverProtocol: isObject(answer.server_info) ? textOf(answer.server_info.server_protocol) : null,
    authStatus: authStatus ?? 'Active',
    liveUrlFormat: liveFormatOf(account.allowed_output_formats),
    maxConnections: connections >= 1 ? connections : null,
  };
}

function liveFormatOf(formats: unknown) {
  const names = Array.isArray(formats) ? formats.map((each) => String(each).toLowerCase()) : [];
  return !names.includes('m3u8') && (names.includes('ts') || names.includes('mpegts')) ? 'ts' : 'm3u8';
}
