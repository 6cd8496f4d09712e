import type * as Api from '#api/index.ts';
import { forgiveExpiry } from '#host/requests/expired_certificates.ts';
import { M3uList } from './m3u_list.ts';
import { MacPortal } from './mac_portal.ts';
import type { ListedTitle, ProviderAddress, ProviderClient } from './provider_client.ts';
import { XtreamServer } from './xtream_server.ts';

interface PlaylistKind {
  readonly Client: new (address: ProviderAddress, signal?: AbortSignal) => ProviderClient;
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
    Client: M3uList,
    login: { username: 'optional', password: 'optional' },
    isReadByDevices: false,
    playable: ['movie'],
  },
  XTREAM: {
    Client: XtreamServer,
    login: { username: 'needed', password: 'optional' },
    isReadByDevices: false,
    playable: ['movie', 'tv'],
  },
  MAC_PORTAL: {
    Client: MacPortal,
    login: { macAddress: 'needed' },
    isReadByDevices: true,
    playable: [],
  },
};

/** Requests end with `signal`. Leave it out when others wait for the answers as well. */
export function openProviderClient(address: ProviderAddress, signal?: AbortSignal): ProviderClient {
  forgiveExpiry(address.url);
  return new PLAYLIST_KINDS[address.type].Client(address, signal);
}
