import { PlaylistProvider, PlaylistService, type PlaylistServices } from '../../features/playlists/index.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends PlaylistServices {}
}

export default {
  playlistService: ({ http, platform }) => new PlaylistService(http, platform.device),
  playlists: ({ playlistService, cacheManager, userState }) => {
    const playlists = new PlaylistProvider(playlistService, cacheManager);
    userState.onReset('playlists', () => playlists.resetPlaylistProvider());
    return playlists;
  },
} satisfies Builders<PlaylistServices>;
