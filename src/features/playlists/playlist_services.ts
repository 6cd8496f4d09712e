import { servicesHook } from '../../ui/kit/services_context.ts';
import type { ActiveSource } from './providers/active_source.ts';
import type { PlaylistProvider } from './providers/playlist_provider.ts';
import type { PlaylistSwitcher } from './providers/playlist_switcher.ts';
import type { PlaylistService } from './services/playlist_service.ts';

export interface PlaylistServices {
  readonly playlistService: PlaylistService;
  readonly playlists: PlaylistProvider;
  readonly activeSource: ActiveSource;
  readonly playlistSwitcher: PlaylistSwitcher;
}
export const usePlaylists = servicesHook<PlaylistServices>();
