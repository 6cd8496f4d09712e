import { forgiveExpiry } from '#host/requests/expired_certificates.ts';
import { M3uList } from './m3u_list.ts';
import { MacPortal } from './mac_portal.ts';
import type { Source, SourceAddress } from './source.ts';
import { XtreamServer } from './xtream_server.ts';

/** Requests end with `signal`. Leave it out when others wait for the answers as well. */
export function openSource(address: SourceAddress, signal?: AbortSignal): Source {
  forgiveExpiry(address.url);
  switch (address.type) {
    case 'XTREAM':
      return new XtreamServer(address, signal);
    case 'MAC_PORTAL':
      return new MacPortal(address, signal);
    case 'M3U':
      return new M3uList(address, signal);
  }
}
