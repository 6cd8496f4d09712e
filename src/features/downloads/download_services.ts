import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import type { ActiveSource, PlaylistProvider } from '#features/playlists';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { DownloadService } from './services/download_service.ts';

export interface DownloadServices {
  readonly downloads: DownloadService;
}

interface DownloadScreenServices extends DownloadServices, KitServices {
  readonly http: AuthHttpClient;
  readonly playlists: PlaylistProvider;
  readonly activeSource: ActiveSource;
}
export const useDownloads = servicesHook<DownloadScreenServices>();
