import { servicesHook } from '#kit/services_context.ts';
import type { ChannelHealthProvider } from './providers/channel_health_provider.ts';

export interface ChannelHealthServices {
  readonly channelHealth: ChannelHealthProvider;
}
export const useChannelHealth = servicesHook<ChannelHealthServices>();
