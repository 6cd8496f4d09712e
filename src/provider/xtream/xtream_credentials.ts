import type * as Api from '#api/index.ts';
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

const folder = ({ host, username, password }: XtreamCredentials, kind: string) =>
  `${host}/${kind}/${encodeURIComponent(username)}/${encodeURIComponent(password)}`;

export const liveAddress = (account: XtreamCredentials, streamId: number) =>
  `${folder(account, 'live')}/${streamId}.${account.liveFormat}`;

/** The same channel in the other format; null for an address that is no channel of the account. */
export function otherLiveAddress(account: XtreamCredentials, address: string) {
  const [, stream, format] = /^(.*)\.(m3u8|ts)$/.exec(address) ?? [];
  return stream?.startsWith(`${folder(account, 'live')}/`)
    ? ({
        address: `${stream}.${format === 'ts' ? 'm3u8' : 'ts'}`,
        format: format === 'ts' ? 'm3u8' : 'ts',
      } as const)
    : null;
}

export const catchUpAddress = (
  account: XtreamCredentials,
  streamId: number,
  durationMinutes: number,
  start: string,
) => `${folder(account, 'timeshift')}/${durationMinutes}/${start}/${streamId}.ts`;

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
