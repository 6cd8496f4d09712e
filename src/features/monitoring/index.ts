export type { MonitoringServices } from './monitoring_services.ts';
export { PlaylistDetailScreen, ProviderMonitoringPage, ProviderMonitoringScreen } from './pages.ts';
export { PlaylistMonitors } from './providers/playlist_monitors.ts';

export { ReachabilityBanners } from './screens/banners/reachability_banners.tsx';
export { ContentSpeedReporter } from './services/content_speed_reporter.ts';
export { MonitoringService } from './services/monitoring_service.ts';
