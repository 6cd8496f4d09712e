import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { PlaylistChoices } from './playlist_choices.tsx';
import { PlaylistManagementScreen } from './playlist_management_screen.tsx';

/** The page of the settings about playlists. */
export function MaintenancePage() {
  const { t } = useTranslation();
  const { catalogueRefresh } = usePlaylists();
  const state = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  const screen = useScreen();
  const refresh = async () => {
    showSnackBar(screen, t('maintenance.regeneratingCache'), { durationMs: 4000, background: '#2d2a3e' });
    if (!(await catalogueRefresh.renewCache())) showErrorToast(screen, t('errors.connectionRetry'));
  };
  return (
    <div style={{ display: 'grid', gap: 8, padding: 16 }}>
      <PlaylistChoices />
      <OptionRow
        icon="playlistFeatures"
        label={t('maintenance.managePlaylists')}
        onPress={() => void showAdaptiveSheet(screen, <PlaylistManagementScreen />, { maxWidth: 520 })}
        trailing={<AppIcon glyph="chevronRight" size={22} colour="#ffffff4d" />}
      />
      <OptionRow
        icon="cached"
        label={t('maintenance.regenerateCache')}
        detail={state === 'done' ? t('settings.autoRefresh.refreshDone') : undefined}
        onPress={state === 'refreshing' ? undefined : () => void refresh()}
        trailing={state === 'refreshing' && <Spinner size={20} />}
      />
    </div>
  );
}
