import { normalizeUrl } from '#sources/normalize_url.ts';
import { type PortalCredentials, portalCredentials } from '#sources/portal/portal_credentials.ts';
import {
  isSameAccount,
  type XtreamCredentials,
  xtreamCredentials,
} from '#sources/xtream/xtream_credentials.ts';
import type { Playlist } from './playlist.ts';

/** Where the device finds what the active playlist holds, with the login that belongs to this one playlist. */
export type PlaylistSource = { readonly playlistId: string } & (
  | { readonly type: 'xtream'; readonly account: XtreamCredentials }
  | { readonly type: 'macPortal'; readonly portal: PortalCredentials }
  | { readonly type: 'm3u'; readonly address: string }
);

/**
 * Records that were stored on the device lack the login: what is `known` of the same playlist stays then. Null for a
 * playlist that the device cannot reach by itself.
 */
export function sourceOf(
  playlist: Playlist,
  known: PlaylistSource | null,
  others: readonly Playlist[] = [],
): PlaylistSource | null {
  const { id: playlistId, type } = playlist;
  const address = playlist.url.trim();
  const kept = known?.playlistId === playlistId && known.type === type ? known : null;
  switch (type) {
    case 'xtream': {
      const { xtreamHost, xtreamUsername, xtreamPassword, liveUrlFormat } = playlist;
      if (!xtreamHost || !xtreamUsername || !xtreamPassword) return kept;
      // A form that the device found out by itself may not have come round yet.
      const liveFormat = liveUrlFormat ?? (kept?.type === 'xtream' ? kept.account.liveFormat : undefined);
      const account = xtreamCredentials(xtreamHost, xtreamUsername, xtreamPassword, liveFormat);
      return { type, playlistId, account };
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

export function isSameSource(a: PlaylistSource | null, b: PlaylistSource | null) {
  if (a?.type === 'xtream' && b?.type === 'xtream')
    return a.playlistId === b.playlistId && isSameAccount(a.account, b.account);
  return JSON.stringify(a) === JSON.stringify(b);
}
