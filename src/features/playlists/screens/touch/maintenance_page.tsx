/*
 * Builds the settings page for playlists: the list to choose from, then rows to add a playlist,
 * manage the active one and rebuild the cache. The first two rows only open other screens. The
 * cache row follows the state of the shared catalogueRefresh service, so it also reflects a
 * refresh that was started elsewhere.
 */
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { openAddPlaylist } from '../open_add_playlist.tsx';
import { PlaylistChoices } from './playlist_choices.tsx';
import { PlaylistManagementScreen } from './playlist_management_screen.tsx';

/** The page of the settings about playlists. */
export function MaintenancePage() {
  const { t } = useTranslation();
  const { catalogueRefresh } = usePlaylists();
  // Drives the whole cache row: 'refreshing' shows the spinner and takes away the press handler,
  // so a second run cannot be started from here, and 'done' adds the detail text.
  const state = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  const screen = useScreen();
  // The notice appears before the work starts, since renewing is awaited. A false result leads to
  // an error toast, and `failureKey` is read only then, after the attempt has ended. Success needs
  // no toast because the row's detail tells it.
  const refresh = async () => {
    showSnackBar(screen, t('maintenance.regeneratingCache'), { durationMs: 4000, background: '#2d2a3e' });
    if (!(await catalogueRefresh.renewCache())) showErrorToast(screen, t(catalogueRefresh.failureKey));
  };
  return (
    <RowPage>
      <PlaylistChoices />
      <RowGroup>
        <OptionRow
          icon="add"
          iconColour="#22c55e"
          label={t('playlistManagement.addSource')}
          chevron
          onPress={() => void openAddPlaylist(screen)}
        />
        <OptionRow
          icon="playlistFeatures"
          iconColour="#f59e0b"
          label={t('maintenance.managePlaylists')}
          chevron
          onPress={() => void showAdaptiveSheet(screen, <PlaylistManagementScreen />, { maxWidth: 520 })}
        />
        <OptionRow
          icon="cached"
          iconColour="#06b6d4"
          label={t('maintenance.regenerateCache')}
          detail={state === 'done' && t('settings.autoRefresh.refreshDone')}
          onPress={state === 'refreshing' ? undefined : () => void refresh()}
          trailing={state === 'refreshing' && <Spinner size={20} />}
        />
      </RowGroup>
    </RowPage>
  );
}
