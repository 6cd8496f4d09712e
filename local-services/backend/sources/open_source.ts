import { M3uList } from './m3u_list.ts';
import { MacPortal } from './mac_portal.ts';
import type { Source, SourceAddress } from './source.ts';
import { XtreamServer } from './xtream_server.ts';

export function openSource(address: SourceAddress): Source {
  switch (address.type) {
    case 'XTREAM':
      return new XtreamServer(address);
    case 'MAC_PORTAL':
      return new MacPortal(address);
    case 'M3U':
      return new M3uList(address);
  }
}
