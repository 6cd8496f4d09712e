import type { Destinations } from '#core/services/destinations.ts';
import type { Offers } from '#core/services/offers.ts';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ProviderHealth } from '#provider/provider_health.ts';
import type { PlaylistService } from './services/playlist_service.ts';
import type { ActiveProvider } from './stores/active_provider.ts';
import type { CatalogueRefresh } from './stores/catalogue_refresh.ts';
import type { LastCatalogueRefresh } from './stores/last_catalogue_refresh.ts';
import type { PlaylistAdder } from './stores/playlist_adder.ts';
import type { PlaylistSetup } from './stores/playlist_setup.ts';
import type { PlaylistStore } from './stores/playlist_store.ts';
import type { PlaylistSwitcher } from './stores/playlist_switcher.ts';
import type { TvPlaylistActions } from './stores/tv_playlist_actions.ts';

export interface PlaylistServices {
  readonly playlistService: PlaylistService;
  readonly playlists: PlaylistStore;
  readonly activeProvider: ActiveProvider;
  readonly offers: Offers;
  readonly playlistSwitcher: PlaylistSwitcher;
  readonly playlistAdder: PlaylistAdder;
  readonly tvPlaylistActions: TvPlaylistActions;
  readonly catalogueRefresh: CatalogueRefresh;
  readonly lastCatalogueRefresh: LastCatalogueRefresh;
  /**
   * How many channels, films and series the tabs show. Null while a playlist is not wholly on this device.
   */
  readonly countTitles: (
    playlistId: string,
  ) => Readonly<Record<'channelCount' | 'movieCount' | 'seriesCount', number>> | null;
  /** Follows a playlist that was just added; its screen ends it with `dispose`. */
  readonly startPlaylistSetup: (playlistId: string) => PlaylistSetup;
}

/**
 * The services that the playlist screens read. `navigator`, `toasts` and `snackBars` outlive
 * the screen that uses them.
 */
export interface PlaylistScreenServices
  extends PlaylistServices,
    Pick<KitServices, 'navigator' | 'toasts' | 'snackBars'> {
  readonly destinations: Destinations;
  /** How the active playlist's provider treats this device. */
  readonly providerHealth: ProviderHealth;
}
export const usePlaylists = servicesHook<PlaylistScreenServices>();
