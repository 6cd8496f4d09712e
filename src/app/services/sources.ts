import { DeviceM3uCatalog } from '#sources/m3u/device_m3u_catalog.ts';
import { xtreamSizeLimit } from '#sources/m3u/m3u_size_limit.ts';
import { StalkerPortalClient } from '#sources/portal/stalker_portal_client.ts';
import { createSourceWork, type SourceWork } from '#sources/source_work.ts';
import { BackendStreamService } from '#sources/streams/backend_streams.ts';
import { ContainerExtensions } from '#sources/streams/container_extensions.ts';
import { StreamAddresses } from '#sources/streams/stream_addresses.ts';
import { StreamHeaders } from '#sources/streams/stream_headers.ts';
import { XtreamClient } from '#sources/xtream/xtream_client.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface SourceServices {
  readonly sourceWork: SourceWork;
  readonly streamHeaders: StreamHeaders;
  readonly xtream: XtreamClient;
  readonly portal: StalkerPortalClient;
  readonly m3u: DeviceM3uCatalog;
  readonly containerExtensions: ContainerExtensions;
  readonly streamAddresses: StreamAddresses;
}
declare module '../services.ts' {
  interface Services extends SourceServices {}
}

export default {
  sourceWork: ({ platform }) => createSourceWork(platform),
  streamHeaders: () => new StreamHeaders(),
  xtream: ({ platform, sourceWork, device }) =>
    new XtreamClient({ platform, work: sourceWork, mostBytes: xtreamSizeLimit(device.performanceTier) }),
  portal: ({ platform, sourceWork, streamHeaders }) =>
    new StalkerPortalClient({ platform, work: sourceWork, streamHeaders }),
  m3u: ({ platform, sourceWork, device }) =>
    new DeviceM3uCatalog({ platform, work: sourceWork, performanceTier: device.performanceTier }),
  containerExtensions: (services) =>
    new ContainerExtensions({
      platform: services.platform,
      playlistId: () => services.playlists.activePlaylist?.id,
    }),
  streamAddresses: (services) =>
    new StreamAddresses({
      client: () => services.activeSource.client,
      backend: new BackendStreamService(services.http),
      containerProbe: services.containerExtensions.probe,
    }),
} satisfies Builders<SourceServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  resetForAccount: [
    ({ portal }) => portal.forget(),
    ({ m3u }) => m3u.forget(),
    ({ streamHeaders }) => streamHeaders.clearStreamHeaders(),
    ({ containerExtensions }) => containerExtensions.erase(),
  ],
};
