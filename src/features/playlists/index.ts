export { type PlaylistServices, usePlaylists } from './playlist_services.ts';
export { ActiveSource } from './providers/active_source.ts';
export { PlaylistProvider } from './providers/playlist_provider.ts';
export {
  type PlaylistContent,
  PlaylistSwitcher,
  type PlaylistSwitchState,
} from './providers/playlist_switcher.ts';
export { AddPlaylistScreen } from './screens/phone/add_playlist_screen.tsx';
export { BootSnapshot } from './services/boot_snapshot.ts';
export {
  checkXtreamAccount,
  type XtreamAccountCheck,
  type XtreamLogin,
} from './services/diagnosis/account_check.ts';
export type { PlaylistCategories } from './services/player_bootstrap.ts';
export {
  isInValidation,
  isLiveOnly,
  isPlaylistExpired,
  type Playlist,
  type PlaylistStatus,
  type PlaylistType,
} from './services/playlist.ts';
export { type PlaylistApiResult, PlaylistService } from './services/playlist_service.ts';
export type { PlaylistSource } from './services/playlist_source.ts';
