export type { ChannelHealthServices } from './channel_health_services.ts';
export { openChannelHealth } from './pages.ts';
export { ChannelHealthProvider } from './providers/channel_health_provider.ts';
export { ChannelHealthService } from './services/channel_health_service.ts';
