export { type PlaylistServices, usePlaylists } from './playlist_services.ts';
export { isInValidation, PlaylistProvider } from './providers/playlist_provider.ts';
export { AddPlaylistScreen } from './screens/phone/add_playlist_screen.tsx';
export type { Playlist, PlaylistStatus, PlaylistType } from './services/playlist.ts';
export { PlaylistService } from './services/playlist_service.ts';
