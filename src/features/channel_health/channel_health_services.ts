import { servicesHook } from '#kit/services_context.ts';
import type { ChannelHealthStore } from './stores/channel_health_store.ts';

export interface ChannelHealthServices {
  readonly channelHealth: ChannelHealthStore;
}
export const useChannelHealth = servicesHook<ChannelHealthServices>();
