import {
  ChannelHealthProvider,
  ChannelHealthService,
  type ChannelHealthServices,
} from '#features/channel_health';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ChannelHealthServices {}
}

export default {
  channelHealth: ({ http, cacheManager }) =>
    new ChannelHealthProvider(new ChannelHealthService(http), cacheManager),
} satisfies Builders<ChannelHealthServices>;

export const lifeCycle: LifeCycle = {
  resetForPlaylist: ({ channelHealth }) => channelHealth.resetAll(),
  resetForProfile: ({ channelHealth }) => channelHealth.resetAll(),
};
