import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import type { Playlist } from '../../services/playlist.ts';
import { openAddPlaylist } from '../open_add_playlist.tsx';
import { PlaylistChoices } from './playlist_choices.tsx';
import { PlaylistSheet } from './playlist_sheet.tsx';

/** Opens the sheet for choosing a playlist. Resolves with a playlist only when one was added. */
export const showPlaylistSelector = (screen: ScreenContext) =>
  showAdaptiveSheet<Playlist>(screen, <PlaylistSelector />, { maxWidth: 480 });

/** Lists all playlists to choose from. Closes with a playlist only when one was added here. */
function PlaylistSelector() {
  const { t } = useTranslation();
  const { playlists } = usePlaylists();
  const count = useNotifier(playlists, (p) => p.playlists.length);
  const screen = useScreen();
  const { close } = useRoute();
  // Another device may have added one since.
  useEffect(() => void playlists.loadPlaylists({ force: true }), [playlists]);

  const add = async () => {
    lightHaptic();
    const playlist = await openAddPlaylist(screen);
    if (playlist) close(playlist);
  };
  return (
    <PlaylistSheet
      glyph="liveTv"
      title={t('iptvSelector.title')}
      subtitle={t('iptvSelector.playlistsAvailable', { count })}
      footer={
        <ActionButton
          variant="primary"
          icon="add"
          label={t('playlistManagement.addSource')}
          onPress={() => void add()}
        />
      }
    >
      <PlaylistChoices onSwitched={() => close()} />
    </PlaylistSheet>
  );
}
