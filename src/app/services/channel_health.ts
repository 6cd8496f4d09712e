import {
  ChannelHealthService,
  type ChannelHealthServices,
  ChannelHealthStore,
} from '#features/channel_health';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends ChannelHealthServices {}
}

export default {
  channelHealth: ({ http, cacheManager }) =>
    new ChannelHealthStore(new ChannelHealthService(http), cacheManager),
} satisfies Builders<ChannelHealthServices>;

export const lifeCycle: LifeCycle = {
  resetForPlaylist: ({ channelHealth }) => channelHealth.resetAll(),
  resetForProfile: ({ channelHealth }) => channelHealth.resetAll(),
};
