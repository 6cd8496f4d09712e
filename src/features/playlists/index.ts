export {
  AddPlaylistScreen,
  MaintenancePage,
  PlaylistSetupScreen,
  showFeatureSupportSheet,
  showPlaylistSelector,
  TvAddPlaylistStep,
  TvPlaylistsSection,
} from './pages.ts';
export { lightOf, usePlaylistLight } from './playlist_light.ts';
export { type PlaylistServices, usePlaylists } from './playlist_services.ts';
export { LiveOnlyPlaylistView } from './screens/touch/live_only_playlist_view.tsx';
export { PlaylistExpiredBanner } from './screens/touch/playlist_expired_banner.tsx';
export { useRefreshButton } from './screens/tv/use_refresh_button.ts';
export { BootSnapshot } from './services/boot_snapshot.ts';
export { ClientHealthReports } from './services/client_health_reports.ts';
export { checkXtreamAccount } from './services/diagnosis/account_check.ts';
export { PlaylistLinkDiagnosis } from './services/diagnosis/link_diagnosis.ts';
export { checkMacPortalOnDevice } from './services/diagnosis/portal_check.ts';
export type { TvInputPayload } from './services/phone_input.ts';
export {
  hasSameContent,
  isInValidation,
  type Playlist,
  type PlaylistStatus,
  playlistKey,
  readPlaylist,
  storedPlaylist,
  subscriptionOf,
} from './services/playlist.ts';
export { PlaylistHealthRefresher } from './services/playlist_health_refresher.ts';
export { PLAYLIST_KINDS } from './services/playlist_kinds.ts';
export { PlaylistService } from './services/playlist_service.ts';
export { PortalHighlights } from './services/portal_highlights.ts';
export { ActiveProvider } from './stores/active_provider.ts';
export { CatalogueRefresh } from './stores/catalogue_refresh.ts';
export { LastCatalogueRefresh } from './stores/last_catalogue_refresh.ts';
export { PlaylistAdder } from './stores/playlist_adder.ts';
export { backendOffers, PlaylistOffers } from './stores/playlist_offers.ts';
export { PlaylistSetup, waitForTitles, waitForValidation } from './stores/playlist_setup.ts';
export { PlaylistStore } from './stores/playlist_store.ts';
export { PlaylistSwitcher } from './stores/playlist_switcher.ts';
export { TvPlaylistActions } from './stores/tv_playlist_actions.ts';
export { useIsAccountRefused, useSubscriptionEndText } from './use_is_account_refused.ts';
