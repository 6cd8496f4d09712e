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
import { KnownPlayers } from '#text/provider_agents.ts';
import type { LifeCycle } from '../life_cycle.ts';
import { onIdChange } from '../on_id_change.ts';
import type { Builders } from '../services.ts';

interface ProviderServices {
  readonly providerWork: ProviderWork;
  readonly streamHeaders: StreamHeaders;
  readonly knownPlayers: KnownPlayers;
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
  knownPlayers: () => new KnownPlayers(),
  providerHealth(services) {
    const health = new ProviderHealth();
    onIdChange(
      health,
      ({ hasServed }) => (hasServed ? 'served' : null),
      () => {
        const { liveTv, films, series } = services;
        for (const list of [liveTv, films, series])
          if (list.failure && !list.isLoading && !list.isLoadingCategories) void list.reloadFailed();
      },
    );
    return health;
  },
  xtream: ({ platform, providerWork: work, providerHealth: health, knownPlayers: players, device }) =>
    new XtreamClient({
      platform,
      work,
      health,
      players,
      mostBytes: xtreamSizeLimit(device.performanceTier),
    }),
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
      account: () => services.playlists.activeAccount,
    }),
  streamAddresses: (services) =>
    new StreamAddresses({
      client: () => services.activeProvider.client,
      backend: new BackendStreamService(services.http),
      containers: services.containerExtensions,
      keepLiveFormat: (format) => void services.activeProvider.keepLiveFormat(format),
    }),
} satisfies Builders<ProviderServices>;

export const lifeCycle: LifeCycle = {
  turn: 'first',
  resetForAccount: [
    ({ portal }) => portal.forget(),
    ({ m3u }) => m3u.forget(),
    ({ streamHeaders }) => streamHeaders.clearStreamHeaders(),
    ({ knownPlayers }) => knownPlayers.forget(),
    ({ containerExtensions }) => containerExtensions.erase(),
  ],
};
