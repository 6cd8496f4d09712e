import {
  MaintenancePage,
  PlaylistSetupScreen,
  showPlaylistSelector,
  TvPlaylistsSection,
} from '#features/playlists';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import type { OpenPlace, Places } from '../places.ts';
import { useServices } from '../services.ts';

export default {
  header: { playlists: { open: choosePlaylist } },
  settings: { playlists: { Page: MaintenancePage } },
  tvSettings: { playlist: { Panel: TvPlaylistsSection } },
} satisfies Places;

/** Runs when the playlist's name in the header is tapped. */
async function choosePlaylist(...[screen, { playlists }]: Parameters<OpenPlace>) {
  const { navigator } = screen;
  if (playlists.playlists.length === 0 && !playlists.isLoading) void playlists.loadPlaylists();
  const added = await showPlaylistSelector(screen);
  if (added) await navigator.push(<PlaylistSetupPage playlistId={added.id} />, fadeInRoute);
}

/** The same for pages that have a button of their own for it. */
export function useChoosePlaylist() {
  const screen = useScreen();
  const services = useServices();
  return () => void choosePlaylist(screen, services);
}

function PlaylistSetupPage({ playlistId }: { playlistId: string }) {
  const { close } = useRoute();
  return <PlaylistSetupScreen playlistId={playlistId} onComplete={() => close()} />;
}
