import type * as Api from '#api/index.ts';
import { forgiveExpiry } from '#host/requests/expired_certificates.ts';
import { M3uList } from './m3u_list.ts';
import { MacPortal } from './mac_portal.ts';
import type { ListedTitle, ProviderAddress, ProviderClient } from './provider_client.ts';
import { XtreamServer } from './xtream_server.ts';

interface PlaylistKind {
  readonly Client: new (address: ProviderAddress, signal?: AbortSignal) => ProviderClient;
  /** What it has besides its address, and whether a new one may lack it. */
  readonly login: { readonly [Field in 'username' | 'password' | 'macAddress']?: 'needed' | 'optional' };
  /**
   * Its provider keeps one session for each device and is slow to list its titles. So devices read them,
   * and report what they find.
   */
  readonly isReadByDevices: boolean;
  /**
   * What this backend can find an address for, so that a device plays it whose
   * active playlist is another one.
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
