/*
 * Chooses what to show when there are no playlists to list: a spinner, a panel to retry, or a hint
 * that none exist.
 */
import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import styles from './playlist_sheet.module.css';

/** In place of a list that is empty, or not there yet. */
export function NoPlaylists() {
  const { t } = useTranslation();
  const { playlists } = usePlaylists();
  const isLoading = useNotifier(playlists, (p) => p.isLoading);
  const areUnknown = useNotifier(playlists, (p) => p.areUnknown);
  // The order matters. Loading comes first, and an unknown list is told apart from an empty one,
  // so "no sources" appears only when neither flag is set. Retrying forces a new load.
  return isLoading ? (
    <div className={styles.loading}>
      <Spinner size={32} colour="var(--accent-colour)" label={t('common.loading')} />
    </div>
  ) : areUnknown ? (
    <LoadFailedPanel onRetry={() => void playlists.loadPlaylists({ force: true })} />
  ) : (
    <EmptyState
      glyph="liveTv"
      title={t('playlistManagement.noSources')}
      text={t('playlistManagement.noSourcesHint')}
    />
  );
}
