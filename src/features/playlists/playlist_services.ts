import { servicesHook } from '../../ui/kit/services_context.ts';
import type { PlaylistProvider } from './providers/playlist_provider.ts';
import type { PlaylistService } from './services/playlist_service.ts';

export interface PlaylistServices {
  readonly playlistService: PlaylistService;
  readonly playlists: PlaylistProvider;
}
export const usePlaylists = servicesHook<PlaylistServices>();
