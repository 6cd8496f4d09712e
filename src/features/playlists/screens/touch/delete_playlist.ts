import type { TFunction } from 'i18next';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { closeProgressDialog, showBlockingProgress } from '#kit/overlays/blocking_progress.tsx';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { PlaylistScreenServices } from '../../playlist_services.ts';
import type { Playlist } from '../../services/playlist.ts';

const RED = 'var(--error-colour)';

/** Asks for confirmation, then deletes the playlist and shows the result even if the screen has closed. */
export async function confirmAndDeletePlaylist(
  screen: ScreenContext,
  services: PlaylistScreenServices,
  t: TFunction,
  { id, name }: Playlist,
) {
  mediumHaptic();
  const isConfirmed = await showConfirmDialog(screen, {
    title: t('playlistManagement.deleteSource'),
    message: t('playlistManagement.deleteSourceMessage', { name }),
    confirmLabel: t('playlistManagement.delete'),
    cancelLabel: t('common.cancel'),
    colour: RED,
    icon: 'delete',
  });
  if (!isConfirmed) return;
  const { playlists, playlistSwitcher } = services;
  const wasActive = playlists.activePlaylist?.id === id;
  showBlockingProgress(services, {
    colour: RED,
    icon: 'delete',
    text: t('playlistManagement.deleting'),
  });
  const result = await playlistSwitcher.deletePlaylist(id);
  closeProgressDialog(services);
  if (!result.success) return showErrorToast(services, result.error);
  const next = wasActive && playlists.activePlaylist;
  showSuccessToast(
    services,
    next
      ? t('playlistManagement.deletedWithNewActive', { name: next.name })
      : t('playlistManagement.playlistDeleted'),
  );
}
