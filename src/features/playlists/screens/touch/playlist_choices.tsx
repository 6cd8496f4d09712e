import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { isPlaylistExpired, type Playlist, type PlaylistStatus } from '../../services/playlist.ts';
import { TYPE_NAMES } from '../source_names.ts';
import { confirmAndDeletePlaylist } from './delete_playlist.ts';
import { showEditPlaylist } from './edit_playlist_screen.tsx';
import { NoPlaylists } from './no_playlists.tsx';
import styles from './playlist_choices.module.css';
import { PlaylistSheet } from './playlist_sheet.tsx';

const STATUSES = {
  online: { label: 'iptvSelector.statusOnline', colour: 'var(--good-colour)' },
  offline: { label: 'iptvSelector.statusOffline', colour: 'var(--error-colour)' },
  warning: { label: 'iptvSelector.statusDegraded', colour: 'var(--warning-colour)' },
  pending: { label: 'iptvSelector.statusPending', colour: 'var(--pending-colour)' },
  validating: { label: 'iptvSelector.statusPending', colour: 'var(--pending-colour)' },
  maintenance: { label: 'iptvSelector.statusMaintenance', colour: '#b794f6' },
} as const satisfies Record<PlaylistStatus, { label: string; colour: string }>;

/** Lists all playlists. A tap switches to one, and its menu edits or deletes it. */
export function PlaylistChoices({ onSwitched }: { onSwitched?: () => void }) {
  const { t } = useTranslation();
  const services = usePlaylists();
  const { playlists: provider, playlistSwitcher } = services;
  const playlists = useNotifier(provider, (p) => p.playlists);
  const activeId = useNotifier(provider, (p) => p.activePlaylist?.id);
  // This includes a switch that started before the list was opened.
  const target = useNotifier(playlistSwitcher, (s) => (s.isSwitching ? s.state.target : null));
  const screen = useScreen();

  const choose = async ({ id }: Playlist) => {
    selectionHaptic();
    const { phase } = await playlistSwitcher.switchPlaylist(id);
    if (phase === 'success' && screen.isMounted()) onSwitched?.();
  };
  const showOptions = async (playlist: Playlist) => {
    mediumHaptic();
    const choice = await showAdaptiveSheet<'edit' | 'delete'>(screen, <SourceOptions playlist={playlist} />, {
      maxWidth: 400,
    });
    if (choice === 'edit') await showEditPlaylist(screen, playlist);
    if (choice === 'delete') await confirmAndDeletePlaylist(screen, services, t, playlist);
  };
  if (playlists.length === 0) return <NoPlaylists />;
  return playlists.map((playlist) => (
    <SourceRow
      key={playlist.id}
      playlist={playlist}
      isActive={playlist.id === activeId}
      isTarget={playlist.id === target}
      onChoose={target ? undefined : () => void choose(playlist)}
      onOptions={target ? undefined : () => void showOptions(playlist)}
    />
  ));
}

function SourceRow({
  playlist,
  isActive,
  isTarget,
  onChoose,
  onOptions,
}: {
  playlist: Playlist;
  isActive: boolean;
  isTarget: boolean;
  /** Undefined while a switch is running. */
  onChoose: (() => void) | undefined;
  onOptions: (() => void) | undefined;
}) {
  const { t } = useTranslation();
  const { name, type, status } = playlist;
  const { label, colour } = STATUSES[status];
  const state = isPlaylistExpired(playlist) ? t('playlistManagement.expired') : t(label);
  return (
    <div
      className={styles.source}
      style={{ '--status': isPlaylistExpired(playlist) ? STATUSES.offline.colour : colour }}
      data-active={isActive || undefined}
      data-disabled={!onChoose || undefined}
    >
      <button
        type="button"
        className={styles.choice}
        disabled={!onChoose}
        aria-current={isActive || undefined}
        onClick={onChoose}
      >
        <span className={styles.picture}>
          <AppIcon glyph="liveTvOn" size={24} />
          <i />
        </span>
        <span className={styles.text}>
          <strong>{name}</strong>
          <small>
            <em>{isTarget ? t('iptvSelector.switching') : state}</em>
            {type && TYPE_NAMES[type]}
          </small>
        </span>
        {isTarget ? (
          <Spinner size={22} colour="var(--light-accent-colour)" />
        ) : (
          isActive && <AppIcon glyph="checkCircle" size={24} colour="var(--light-accent-colour)" />
        )}
      </button>
      <IconButton glyph="moreMenu" label={t('iptvSelector.options', { name })} onPress={onOptions} />
    </div>
  );
}

function SourceOptions({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <PlaylistSheet
      glyph="playlistFeatures"
      title={playlist.name}
      subtitle={t('settings.tv.playlist.manageTitle')}
    >
      <OptionRow icon="edit" label={t('playlistManagement.edit')} onPress={() => close('edit')} />
      <OptionRow
        icon="delete"
        iconColour="var(--error-colour)"
        label={t('playlistManagement.delete')}
        onPress={() => close('delete')}
      />
    </PlaylistSheet>
  );
}
