import { pathTo } from '#core/net/path_to.ts';
import { FEATURE_HINTS } from '#features/engagement';
import '@fontsource/inter/400.css';
import '@fontsource/inter/600.css';
import '#app/base.css';
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { RootWidget } from '#app/root_widget.tsx';
import { createServices } from '#app/services.ts';
import { startUp } from '#app/start_up.ts';
import { openLiveChannel } from '#features/live';
import type { NotificationLink } from '#features/notifications';
import { openPlayer, openTrailer, type PlayerLaunch } from '#features/player';
import { connectBrowserBackButton } from '#kit/navigation/browser_back_button.ts';
import { connectPlatform } from '#platform/bridge.ts';
import type { MediaPlayer } from '#platform/platform.ts';
import { PlayerScreenState } from '../../../src/features/player/page/player_screen_state.ts';

/** A home page with nothing on it, from which tests open players in the whole application. */
const platform = await connectPlatform();
const players: MediaPlayer[] = [];
const { services } = await createServices({
  ...platform,
  createPlayer(onEvent, options) {
    // Probing for missing sound devices would take longer than the rest of opening a stream.
    const player = platform.createPlayer(onEvent, { ao: 'null', ...options });
    players.push(player);
    return player;
  },
});
await startUp(services);
for (const id of FEATURE_HINTS) services.featureUsage.markHintShown(id);
connectBrowserBackButton(services.navigator);
const { settings } = await services.platform.device.launch();

const tools = {
  services,
  /** The state of the most recently opened player page. */
  page: null as unknown as PlayerScreenState,
  /** Called when the canvas shows a picture after it was black. */
  onPicture: () => {},
  /** Every player created so far, including closed ones. */
  players,
  /** A film of ten minutes. */
  clip: new URL('/clips/hd/600.mkv', settings.KORVELLO_DEMO_ADDRESS).href,
  /** The progress that the player reported, in seconds. */
  progress: [] as [position: number, duration: number][],
  /**
   * Signs in, adds a playlist for this account of the demo provider, and waits for its channels. With a MAC address it
   * is that set-top box.
   */
  async signIn(email: string, password: string, viewer: string, macAddress?: string) {
    const { auth, profiles, liveTv } = services;
    await auth.signInWithEmail(email, password);
    await profiles.bootstrap();
    await profiles.restoreActiveProfile();
    await tools.addPlaylist('Home', viewer, macAddress);
    while (liveTv.channels.length === 0) await new Promise((resolve) => setTimeout(resolve, 50));
  },
  /** Opens a channel as the agenda does, which knows only its number. */
  openByNumber: (streamId: number, name: string) =>
    void openLiveChannel(services, services, { streamId, name, chooseVersion: true }),
  /** Adds it and makes it the active one, without waiting for its lists. */
  async addPlaylist(name: string, viewer: string, macAddress?: string) {
    const { http, playlists, playlistSwitcher } = services;
    const url = settings.KORVELLO_DEMO_ADDRESS!;
    const login = macAddress
      ? { type: 'MAC_PORTAL' as const, url: `${url}/c/`, macAddress }
      : { type: 'XTREAM' as const, url, username: viewer, password: viewer };
    await http.post(pathTo('/playlists', { pre_validated: '1' }), { name, ...login, preValidated: true });
    await playlists.loadPlaylists({ force: true });
    const { id } = playlists.playlists.find((playlist) => playlist.name === name)!;
    void playlistSwitcher.switchPlaylist(id, { force: true });
    const isReady = () => {
      const { phase, target } = playlistSwitcher.state;
      return target === id && (phase === 'reloading' || phase === 'success');
    };
    while (!isReady()) await new Promise((resolve) => setTimeout(resolve, 50));
  },
  open(launch: Partial<PlayerLaunch>) {
    void openPlayer(services, {
      streamUrl: '',
      title: 'A film',
      kind: 'film',
      onProgress: (position, duration) =>
        void tools.progress.push([Math.round(position / 1000), Math.round(duration / 1000)]),
      ...launch,
    } as PlayerLaunch);
  },
  /** Opens a page that links into the application lead to. */
  async openLink(address: string) {
    const { allPlaces } = await import('#app/places.ts');
    const link = new URL(address);
    await allPlaces.links[link.host]?.open(link, services, 0);
  },
  /** Opens the page to which a tap on a notification leads. */
  async openNotification(link: NotificationLink) {
    const { openNotificationRoute } = await import('#app/links/open_notification_route.tsx');
    await openNotificationRoute(link, services);
  },
  openTrailer(address: string) {
    void openTrailer(services, services, 'The Long Way Home', address);
  },
};
declare global {
  var watch: typeof tools;
}
globalThis.watch = tools;
const { start } = PlayerScreenState.prototype;
PlayerScreenState.prototype.start = function () {
  tools.page = this;
  const { picturePlace } = this.parts;
  const { follow } = picturePlace;
  picturePlace.follow = (rectangle) => {
    follow.call(picturePlace, rectangle);
    if (rectangle) tools.onPicture();
  };
  start.call(this);
};

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <RootWidget services={services}>
      <p>Home</p>
    </RootWidget>
  </StrictMode>,
);
