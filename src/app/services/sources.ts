import { DeviceM3uCatalog } from '../../sources/m3u/device_m3u_catalog.ts';
import { StalkerPortalClient } from '../../sources/portal/stalker_portal_client.ts';
import { createSourceWork, type SourceWork } from '../../sources/source_work.ts';
import { StreamHeaders } from '../../sources/streams/stream_headers.ts';
import { XtreamClient } from '../../sources/xtream/xtream_client.ts';
import type { Builders } from '../services.ts';

interface SourceServices {
  readonly sourceWork: SourceWork;
  readonly streamHeaders: StreamHeaders;
  readonly xtream: XtreamClient;
  readonly portal: StalkerPortalClient;
  readonly m3u: DeviceM3uCatalog;
}
declare module '../services.ts' {
  interface Services extends SourceServices {}
}

export default {
  sourceWork: ({ platform }) => createSourceWork(platform),
  streamHeaders: () => new StreamHeaders(),
  xtream: ({ platform, sourceWork }) => new XtreamClient({ platform, work: sourceWork }),
  portal: ({ platform, sourceWork, streamHeaders }) =>
    new StalkerPortalClient({ platform, work: sourceWork, streamHeaders }),
  m3u: ({ platform, sourceWork, device, userState }) => {
    const m3u = new DeviceM3uCatalog({ platform, work: sourceWork, performanceTier: device.performanceTier });
    userState.onReset('providerClients', () => m3u.forget());
    return m3u;
  },
} satisfies Builders<SourceServices>;
