/*
 * Declares the services that the monitoring feature provides and a typed hook for reading them
 * together with the ones it borrows from the catalogue, the playlists and the core. Apart from the
 * `servicesHook` call, everything here is types and is gone at run time.
 */
import type { AuthOutageMonitor } from '#core/auth/auth_outage_monitor.ts';
import type { DeviceRecord } from '#core/device_facts.ts';
import type { BackendReachability } from '#core/net/backend_reachability.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { PlaybackActivity } from '#core/services/playback_activity.ts';
import type { CatalogueServices } from '#features/catalogue';
import type { PlaylistServices } from '#features/playlists';
import type { ScreenContext } from '#kit/screen_context.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ProviderHealth } from '#provider/provider_health.ts';
import type { MonitoringService } from './services/monitoring_service.ts';
import type { PlaylistMonitors } from './stores/playlist_monitors.ts';

export interface MonitoringServices {
  readonly monitoringService: MonitoringService;
  readonly playlistMonitors: PlaylistMonitors;
  readonly monitoringLinks: {
    /** The banner's report button is hidden while no feature provides this. */
    readonly openFeedback?: (screen: ScreenContext) => unknown;
  };
}

/**
 * `Pick` exposes just the named members of the two neighbouring features, so code that needs
 * another one has to add its name here before it compiles.
 */
export const useMonitoring = servicesHook<
  MonitoringServices &
    Pick<CatalogueServices, 'liveTv' | 'films' | 'series'> &
    Pick<PlaylistServices, 'playlists' | 'countTitles'> & {
      readonly reachability: BackendReachability;
      readonly playback: PlaybackActivity;
      /**
       * Narrows the session to its outage monitor, which keeps the rest of it out of reach for
       * callers of this hook.
       */
      readonly session: { readonly outage: AuthOutageMonitor };
      readonly providerHealth: ProviderHealth;
      readonly device: DeviceRecord;
      readonly featureUsage: FeatureUsageTracker;
    }
>();
