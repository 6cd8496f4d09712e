import { useTranslation } from 'react-i18next';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';

const LABELS = {
  idle: 'settings.autoRefresh.refreshNow',
  refreshing: 'settings.autoRefresh.refreshingAll',
  done: 'settings.autoRefresh.refreshDone',
} as const;

/** What a button of the television shows and does that reloads all lists of the active playlist. */
export function useRefreshButton() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { catalogueRefresh } = usePlaylists();
  const state = useNotifier(catalogueRefresh, (refresh) => refresh.state);
  const refresh = async () => {
    if (state !== 'refreshing' && !(await catalogueRefresh.refreshCatalogueNow()))
      showErrorToast(screen, t(catalogueRefresh.failureKey));
  };
  return { label: t(LABELS[state]), refresh };
}
