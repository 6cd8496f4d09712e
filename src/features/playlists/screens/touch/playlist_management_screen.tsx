/*
 * Shows the active playlist as a card with its expiry, counts and actions, and offers to add
 * another. The screen finds the active playlist by id in the counted list and passes it down.
 * PlaylistCard then checks, edits or deletes it through the shared services and shows toasts for
 * the result of a check or an edit. Changes are not written into local state: after a check the
 * store is reloaded, and the card follows from that.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup } from '#kit/controls/rows.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import type { Playlist } from '../../services/playlist.ts';
import { expiryWarning } from '../../services/playlist_expiry.ts';
import { openAddPlaylist } from '../open_add_playlist.tsx';
import { useCountedPlaylists } from '../use_counted_playlists.ts';
import { confirmAndDeletePlaylist } from './delete_playlist.ts';
import { showEditPlaylist } from './edit_playlist_screen.tsx';
import { NoPlaylists } from './no_playlists.tsx';
import styles from './playlist_management_screen.module.css';
import { PlaylistSheet } from './playlist_sheet.tsx';

/** Shows the active playlist's status, content and actions. */
export function PlaylistManagementScreen() {
  const { t } = useTranslation();
  const { playlists: store } = usePlaylists();
  const playlists = useCountedPlaylists();
  const active = useNotifier(store, (p) => p.activePlaylist);
  const screen = useScreen();
  // The toast depends on a playlist coming back, so leaving the add screen without one stays
  // silent.
  const add = async () => {
    const playlist = await openAddPlaylist(screen);
    if (playlist) showSuccessToast(screen, t('playlistManagement.playlistAdded', { name: playlist.name }));
  };
  // Taken from the counted list and not from the store's active playlist, so that the card gets
  // the entry from that list. It is undefined while no entry matches; the card is then left out
  // and adding becomes the primary button. NoPlaylists appears only if the whole list is empty.
  const playlist = playlists.find(({ id }) => id === active?.id);
  return (
    <PlaylistSheet
      glyph="playlistFeatures"
      title={t('playlistManagement.title')}
      subtitle={t('playlistManagement.sourcesCount', { count: playlists.length })}
      footer={
        <ActionButton
          variant={playlist ? 'secondary' : 'primary'}
          icon="add"
          label={t('playlistManagement.addSource')}
          onPress={() => void add()}
        />
      }
    >
      {playlist && <PlaylistCard playlist={playlist} />}
      {playlists.length === 0 && <NoPlaylists />}
    </PlaylistSheet>
  );
}

/**
 * The card and its actions for one playlist. Deleting goes through the same confirmation as in the
 * list of choices.
 */
function PlaylistCard({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation();
  const services = usePlaylists();
  const screen = useScreen();
  // Local to this card: it covers only a check started here, blocking a second press and showing
  // the spinner.
  const [isChecking, setIsChecking] = useState(false);
  const { id, name, status, tmdbIntegration } = playlist;
  // Counted titles are preferred. Without them the playlist's own numbers are used, and `told`
  // words them as streams: 12345 shows as "12,345" if titles were counted, and otherwise through
  // the stream text.
  const titles = services.countTitles(id);
  const { channelCount, movieCount, seriesCount } = titles ?? playlist;
  // The backend counts streams, of which a title can have several.
  const told = (count: number) => (titles ? formatThousands(count) : t('liveTv.streamCount', { count }));

  // Validates the playlist, and reloads the list only if that succeeded, so that the new data is
  // in the store before the success toast. A failed check leaves the store alone and shows the
  // error from the result.
  const check = async () => {
    setIsChecking(true);
    const result = await services.playlistService.validatePlaylist(id);
    if (result.success) await services.playlists.loadPlaylists({ force: true });
    // The sheet may have been closed during the waits. The reload above has still happened by
    // then; only the local state and the toasts are skipped.
    if (!screen.isMounted()) return;
    setIsChecking(false);
    if (result.success) showSuccessToast(screen, t('playlistManagement.refreshed'));
    else showErrorToast(screen, result.error);
  };
  // Uses the name that was saved, since `playlist` here still holds the one from before the edit.
  const edit = async () => {
    const saved = await showEditPlaylist(screen, playlist);
    if (saved) showSuccessToast(screen, t('playlistManagement.playlistUpdated', { name: saved.name }));
  };
  return (
    <>
      <article className={styles.card}>
        <h3>
          <i data-online={status === 'online' || undefined} />
          {name}
        </h3>
        <Expiry playlist={playlist} />
        <dl>
          <Figure label={t('playlistManagement.channels')} value={told(channelCount)} />
          <Figure label={t('playlistManagement.movies')} value={told(movieCount)} />
          <Figure label={t('playlistManagement.series')} value={told(seriesCount)} />
          {tmdbIntegration && <Figure label="TMDB" value={tmdbIntegration} />}
        </dl>
      </article>
      <RowGroup>
        <OptionRow
          icon="retry"
          label={t('playlistManagement.refresh')}
          onPress={isChecking ? undefined : () => void check()}
          trailing={isChecking && <Spinner size={20} />}
        />
        <OptionRow icon="edit" label={t('playlistManagement.edit')} chevron onPress={() => void edit()} />
        <OptionRow
          icon="delete"
          label={t('playlistManagement.delete')}
          destructive
          onPress={() => void confirmAndDeletePlaylist(screen, services, t, playlist)}
        />
      </RowGroup>
    </>
  );
}

const Figure = ({ label, value }: { label: string; value: string }) => (
  <div>
    <dt>{label}</dt>
    <dd>{value}</dd>
  </div>
);

/** Uses the same digits and separators in every language. */
const formatThousands = (count: number) => count.toLocaleString('en');

/**
 * Shows nothing unless expiryWarning returns a warning, so that function alone decides how early
 * it appears.
 */
function Expiry({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation();
  const warning = expiryWarning(playlist);
  if (!warning) return null;
  // Red for a playlist that has expired or has at most one day left, orange before that. One day
  // left gives red, two days give orange.
  const isUrgent = warning.kind === 'expired' || warning.days <= 1;
  return (
    <p className={styles.expiry} style={{ color: isUrgent ? '#ff453a' : '#ff9f0a' }}>
      <AppIcon glyph="time" size={16} />
      {warning.kind === 'expired'
        ? t('playlistManagement.expired')
        : t('playlistManagement.expiresInDays', { count: warning.days })}
    </p>
  );
}
