import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { Playlist } from '../services/playlist.ts';
import { AddPlaylistScreen } from './touch/add_playlist_screen.tsx';
import { TvAddPlaylistStep } from './tv/tv_add_playlist_step.tsx';

/** Resolves with the new playlist, which is then active, or with nothing if cancelled. */
export const openAddPlaylist = ({ navigator }: ScreenContext) =>
  navigator.push<Playlist>(<AddPlaylistPage />, fadeInRoute);

function AddPlaylistPage() {
  const { isTvDevice } = useKit().device;
  const { close } = useRoute();
  return isTvDevice ? <TvAddPlaylistStep onDone={close} /> : <AddPlaylistScreen onClose={close} />;
}
