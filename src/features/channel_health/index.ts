export type { ChannelHealthServices } from './channel_health_services.ts';
export { openChannelHealth } from './pages.ts';
export { ChannelHealthService } from './services/channel_health_service.ts';
export { ChannelHealthStore } from './stores/channel_health_store.ts';
