import {
  ActiveSource,
  BootSnapshot,
  checkXtreamAccount,
  PlaylistProvider,
  PlaylistService,
  type PlaylistServices,
  PlaylistSwitcher,
} from '../../features/playlists/index.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends PlaylistServices {}
}

export default {
  playlistService: ({ http, platform, texts }) =>
    new PlaylistService({
      http,
      device: platform.device,
      texts,
      checkXtreamAccount: (login) => checkXtreamAccount(platform.http, login),
    }),
  activeSource: ({ platform: { preferences, secrets }, session, streamHeaders, xtream }) =>
    new ActiveSource({
      clients: [(source) => xtream.setCredentials(source?.type === 'xtream' ? source.account : null)],
      onOtherPlaylist: () => streamHeaders.forgetStreams(),
      snapshot: new BootSnapshot({ preferences, secrets, userId: () => session.currentUserId() }),
    }),
  playlists: ({ playlistService, cacheManager, activeSource, texts, userState }) => {
    const playlists = new PlaylistProvider({
      service: playlistService,
      cache: cacheManager,
      activeSource,
      texts,
    });
    userState.onReset('playlists', () => playlists.resetPlaylistProvider());
    return playlists;
  },
  playlistSwitcher: ({ playlists, activeSource, http, userState }) => {
    const switcher = new PlaylistSwitcher({ playlists, activeSource, http });
    userState.onReset('playlists', () => switcher.reset());
    return switcher;
  },
} satisfies Builders<PlaylistServices>;
