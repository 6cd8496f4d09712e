import type { BackendClient } from '#core/net/backend_client.ts';
import type { LibraryServices } from '#features/library';
import type { MetadataServices } from '#features/metadata';
import type { PlaylistStore } from '#features/playlists';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { DownloadStore } from './services/download_store.ts';

export interface DownloadServices {
  readonly downloads: DownloadStore;
}

interface DownloadScreenServices
  extends DownloadServices,
    KitServices,
    Pick<LibraryServices, 'watchProgress'>,
    Pick<MetadataServices, 'shownTitles'> {
  readonly http: BackendClient;
  readonly playlists: PlaylistStore;
}
export const useDownloads = servicesHook<DownloadScreenServices>();
