export type { MonitoringServices } from './monitoring_services.ts';
export { PlaylistDetailScreen, ProviderMonitoringPage, ProviderMonitoringScreen } from './pages.ts';
export { ReachabilityBanners } from './screens/banners/reachability_banners.tsx';
export { ContentSpeedReporter } from './services/content_speed_reporter.ts';
export { MonitoringService } from './services/monitoring_service.ts';
export { PlaylistMonitors } from './stores/playlist_monitors.ts';
