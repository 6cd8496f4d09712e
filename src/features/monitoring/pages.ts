/*
 * Wraps the feature's screens in `lazyPage`, each with a loader that imports the screen's module
 * when called and picks one named export.
 */
import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const ProviderMonitoringScreen = lazyPage(
  async () => (await import('./screens/provider_monitoring_screen.tsx')).ProviderMonitoringScreen,
);
export const ProviderMonitoringPage = lazyPage(
  async () => (await import('./screens/provider_monitoring_screen.tsx')).ProviderMonitoringPage,
);
export const PlaylistDetailScreen = lazyPage(
  async () => (await import('./screens/playlist_detail_screen.tsx')).PlaylistDetailScreen,
);
