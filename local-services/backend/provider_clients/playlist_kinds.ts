import type * as Api from '#api/index.ts';
import { forgiveExpiry } from '#host/requests/expired_certificates.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { M3uList } from './m3u_list.ts';
import { MacPortal } from './mac_portal.ts';
import type { ListedTitle, ProviderAddress, ProviderClient } from './provider_client.ts';
import { XtreamServer } from './xtream_server.ts';

interface PlaylistKind {
  readonly open: (address: ProviderAddress, lists: SharedLists) => ProviderClient;
  /** The login that belongs to the address. A new playlist may be added without the optional fields. */
  readonly login: { readonly [Field in 'username' | 'password' | 'macAddress']?: 'needed' | 'optional' };
  /**
   * Whether devices read the titles and report what they find, because the provider allows one session for
   * each device and is slow to list them.
   */
  readonly isReadByDevices: boolean;
  /**
   * What this backend finds stream addresses for, so that a device can play it while another playlist is
   * active.
   */
  readonly playable: readonly ListedTitle['kind'][];
}

export const PLAYLIST_KINDS: Readonly<Record<Api.PlaylistType, PlaylistKind>> = {
  M3U: {
    open: (address, lists) => new M3uList(address, lists),
    login: { username: 'optional', password: 'optional' },
    isReadByDevices: false,
    playable: ['movie'],
  },
  XTREAM: {
    open: (address) => new XtreamServer(address),
    login: { username: 'needed', password: 'optional' },
    isReadByDevices: false,
    playable: ['movie', 'tv'],
  },
  MAC_PORTAL: {
    open: (address) => new MacPortal(address),
    login: { macAddress: 'needed' },
    isReadByDevices: true,
    playable: [],
  },
};

export function openProviderClient(address: ProviderAddress, lists: SharedLists) {
  forgiveExpiry(address.url);
  return PLAYLIST_KINDS[address.type].open(address, lists);
}
