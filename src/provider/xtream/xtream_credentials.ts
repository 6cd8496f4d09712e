import type * as Api from '#api/index.ts';
import { decoded } from '#text/m3u/stream_address.ts';
import { normalizeUrl } from '../normalize_url.ts';

/** An account of an Xtream server. */
export interface XtreamCredentials {
  /** With its scheme, without a slash at the end. */
  readonly host: string;
  readonly username: string;
  readonly password: string;
  readonly liveFormat: Api.LiveFormat;
}

export const xtreamCredentials = (
  host: string,
  username: string,
  password: string,
  liveFormat: XtreamCredentials['liveFormat'] = 'm3u8',
): XtreamCredentials => ({ host: normalizeUrl(host).replace(/\/+$/, ''), username, password, liveFormat });

/** The format of its live streams makes no other account. */
export const isSameAccount = (a: XtreamCredentials | null, b: XtreamCredentials | null) =>
  a === b ||
  (a !== null && b !== null && a.host === b.host && a.username === b.username && a.password === b.password);

const loginOf = ({ username, password }: Pick<XtreamCredentials, 'username' | 'password'>) =>
  `${encodeURIComponent(username)}/${encodeURIComponent(password)}`;
const folder = (account: XtreamCredentials, kind: string) => `${account.host}/${kind}/${loginOf(account)}`;

/** Some servers have their channels only at the 'short' address. */
export const liveAddress = (account: XtreamCredentials, streamId: number | string) =>
  account.liveFormat === 'short'
    ? `${account.host}/${loginOf(account)}/${streamId}`
    : `${folder(account, 'live')}/${streamId}.${account.liveFormat}`;

const LIVE_FORMATS: readonly Api.LiveFormat[] = ['m3u8', 'ts', 'short'];

/** The same channel in all other formats; empty for an address that is no channel of the account. */
export function otherLiveAddresses(account: XtreamCredentials, address: string) {
  const streamId = /(\d+)(\.\w+)?$/.exec(address)?.[1] ?? '';
  const all = LIVE_FORMATS.map((format) => ({
    format,
    address: liveAddress({ ...account, liveFormat: format }, streamId),
  }));
  return all.some((each) => each.address === address) ? all.filter((each) => each.address !== address) : [];
}

export const catchUpAddress = (
  account: XtreamCredentials,
  streamId: number,
  durationMinutes: number,
  start: string,
) => `${folder(account, 'timeshift')}/${durationMinutes}/${start}/${streamId}.ts`;

const REPLAY_SCRIPT = '/streaming/timeshift.php';

/** Some servers have their replays only behind a script. */
export const isReplayByScript = (address: string) => address.includes(`${REPLAY_SCRIPT}?`);

/** The same replay at the other one of the two places that servers have for it; null for any other address. */
export function otherReplayAddress(address: string) {
  if (isReplayByScript(address)) {
    const [host, query] = address.split(`${REPLAY_SCRIPT}?`);
    const {
      username = '',
      password = '',
      stream,
      start,
      duration,
    } = Object.fromEntries(new URLSearchParams(query));
    return `${host}/timeshift/${loginOf({ username, password })}/${duration}/${start}/${stream}.ts`;
  }
  const [, host, user, secret, duration = '', start = '', stream = ''] =
    /^(.+)\/timeshift\/([^/]+)\/([^/]+)\/(\d+)\/([^/]+)\/(\d+)\.ts$/.exec(address) ?? [];
  if (!user || !secret) return null;
  const [username, password] = [decoded(user), decoded(secret)];
  return `${host}${REPLAY_SCRIPT}?${new URLSearchParams({ username, password, stream, start, duration })}`;
}

export const videoAddress = (
  account: XtreamCredentials,
  kind: 'movie' | 'series',
  id: number,
  extension: string,
) => `${folder(account, kind)}/${id}.${extension.replaceAll('.', '')}`;

export function playerApiAddress(
  { host, username, password }: XtreamCredentials,
  action: string,
  parameters: Readonly<Record<string, string>>,
) {
  return `${host}/player_api.php?${new URLSearchParams({ username, password, action, ...parameters })}`;
}
