import { normalizeUrl } from '#provider/normalize_url.ts';
import { type PortalCredentials, portalCredentials } from '#provider/portal/portal_credentials.ts';
import {
  isSameAccount,
  type XtreamCredentials,
  xtreamCredentials,
} from '#provider/xtream/xtream_credentials.ts';
import type { Playlist } from './playlist.ts';

/** The address and login from which the device loads a playlist's content. */
export type ProviderLogin = { readonly playlistId: string } & (
  | { readonly type: 'xtream'; readonly account: XtreamCredentials }
  | { readonly type: 'macPortal'; readonly portal: PortalCredentials }
  | { readonly type: 'm3u'; readonly address: string }
);

/**
 * Cached records have no login, so the `known` login of the same playlist is kept. Returns null for a
 * playlist that the device cannot reach by itself.
 */
export function loginOf(
  playlist: Playlist,
  known: ProviderLogin | null,
  others: readonly Playlist[] = [],
): ProviderLogin | null {
  const { id: playlistId, type } = playlist;
  const address = playlist.url.trim();
  const kept = known?.playlistId === playlistId && known.type === type ? known : null;
  switch (type) {
    case 'xtream': {
      const { xtreamHost, xtreamUsername, xtreamPassword, liveUrlFormat } = playlist;
      if (!xtreamHost || !xtreamUsername || !xtreamPassword) return kept;
      const account = xtreamCredentials(
        xtreamHost,
        xtreamUsername,
        xtreamPassword,
        liveUrlFormat ?? undefined,
      );
      // A format that the device detected may not have reached the backend's record yet.
      const isDetected = !liveUrlFormat && kept?.type === type && kept.account.host === account.host;
      const { liveFormat } = isDetected ? kept.account : account;
      return { type, playlistId, account: { ...account, liveFormat } };
    }
    case 'macPortal': {
      const twin = others.find(({ id }) => id === playlistId);
      const macAddress = playlist.macAddress?.trim() || twin?.macAddress?.trim();
      if (address && macAddress) return { type, playlistId, portal: portalCredentials(address, macAddress) };
      return kept?.type === type && kept.portal.portalUrl === normalizeUrl(address) ? kept : null;
    }
    case 'm3u':
      return address ? { type, playlistId, address } : null;
    case null:
      return null;
  }
}

export function isSameLogin(a: ProviderLogin | null, b: ProviderLogin | null) {
  if (a?.type === 'xtream' && b?.type === 'xtream')
    return (
      a.playlistId === b.playlistId &&
      a.account.liveFormat === b.account.liveFormat &&
      isSameAccount(a.account, b.account)
    );
  return JSON.stringify(a) === JSON.stringify(b);
}

export function addressOf(login: ProviderLogin) {
  switch (login.type) {
    case 'xtream':
      return login.account.host;
    case 'macPortal':
      return login.portal.portalUrl;
    case 'm3u':
      return login.address;
  }
}
