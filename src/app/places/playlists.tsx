import {
  MaintenancePage,
  PlaylistSetupScreen,
  showSourceSelector,
  TvPlaylistsPage,
  TvPlaylistsSection,
} from '../../features/playlists/index.ts';
import { useRoute } from '../../ui/kit/navigation/route_context.ts';
import { fadeInRoute } from '../../ui/kit/navigation/routes.tsx';
import type { OpenPlace, Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  header: { playlists: { open: choosePlaylist } },
  settings: { playlists: { Page: PlaylistSettings } },
} satisfies Places;

/** Behind the name of the playlist in the header. */
async function choosePlaylist(...[screen, { device, playlists }]: Parameters<OpenPlace>) {
  const { navigator } = screen;
  if (device.isTvDevice) return navigator.push(<TvPlaylistsPage />, fadeInRoute);
  if (playlists.playlists.length === 0 && !playlists.isLoading) void playlists.loadPlaylists();
  const added = await showSourceSelector(screen);
  if (added) await navigator.push(<PlaylistSetupPage playlistId={added.id} />, fadeInRoute);
}

function PlaylistSetupPage({ playlistId }: { playlistId: string }) {
  const { close } = useRoute();
  return <PlaylistSetupScreen playlistId={playlistId} onComplete={() => close()} />;
}

function PlaylistSettings() {
  return useServices().device.isTvDevice ? <TvPlaylistsSection /> : <MaintenancePage />;
}
