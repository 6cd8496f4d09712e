import { DeviceM3uCatalogue } from '#provider/m3u/device_m3u_catalogue.ts';
import { xtreamSizeLimit } from '#provider/m3u/m3u_size_limit.ts';
import { PortalClient } from '#provider/portal/portal_client.ts';
import { ProviderHealth } from '#provider/provider_health.ts';
import { createProviderWork, type ProviderWork } from '#provider/provider_work.ts';
import { BackendStreamService } from '#provider/streams/backend_streams.ts';
import { ContainerExtensions } from '#provider/streams/container_extensions.ts';
import { StreamAddresses } from '#provider/streams/stream_addresses.ts';
import { StreamHeaders } from '#provider/streams/stream_headers.ts';
import { XtreamClient } from '#provider/xtream/xtream_client.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface ProviderServices {
  readonly providerWork: ProviderWork;
  readonly streamHeaders: StreamHeaders;
  readonly providerHealth: ProviderHealth;
  readonly xtream: XtreamClient;
  readonly portal: PortalClient;
  readonly m3u: DeviceM3uCatalogue;
  readonly containerExtensions: ContainerExtensions;
  readonly streamAddresses: StreamAddresses;
}
declare module '../services.ts' {
  interface Services extends ProviderServices {}
}

export default {
  providerWork: ({ platform }) => createProviderWork(platform),
  streamHeaders: () => new StreamHeaders(),
  providerHealth: () => new ProviderHealth(),
  xtream: ({ platform, providerWork: work, providerHealth: health, device }) =>
    new XtreamClient({ platform, work, health, mostBytes: xtreamSizeLimit(device.performanceTier) }),
  portal: ({ platform, providerWork: work, providerHealth: health, streamHeaders }) =>
    new PortalClient({ platform, work, health, streamHeaders }),
  m3u: ({ platform, providerWork: work, providerHealth: health, streamHeaders, device }) =>
    new DeviceM3uCatalogue({
      platform,
      work,
      health,
      streamHeaders,
      performanceTier: device.performanceTier,
    }),
  containerExtensions: (services) =>
    new ContainerExtensions({
      platform: services.platform,
      playlistId: () => services.playlists.activePlaylist?.id,
    }),
  streamAddresses: (services) =>
    new StreamAddresses({
      client: () => services.activeProvider.client,
      backend: new BackendStreamService(services.http),
      containerProbe: services.containerExtensions.probe,
      keepLiveFormat: (format) => void services.activeProvider.keepLiveFormat(format),
    }),
} satisfies Builders<ProviderServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  resetForAccount: [
    ({ portal }) => portal.forget(),
    ({ m3u }) => m3u.forget(),
    ({ streamHeaders }) => streamHeaders.clearStreamHeaders(),
    ({ containerExtensions }) => containerExtensions.erase(),
  ],
};
