/*
 * Lists the playlists as choices, each with its state, and handles switching, editing and
 * deleting. The list takes its data from the playlist store and the running switch from the shared
 * switcher, then hands each row plain flags and callbacks. A tap starts a switch and reports back
 * only on success. The menu button opens a second sheet that merely returns the chosen word, and
 * the list then carries out the edit or deletion. With no playlists, NoPlaylists takes over.
 */
import { useTranslation } from 'react-i18next';
import { ChoiceRow, OptionRow } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { RowGroup } from '#kit/controls/rows.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePlaylistLight } from '../../playlist_light.ts';
import { usePlaylists } from '../../playlist_services.ts';
import { type Playlist, type PlaylistStatus, subscriptionOf } from '../../services/playlist.ts';
import { PLAYLIST_KINDS } from '../../services/playlist_kinds.ts';
import { confirmAndDeletePlaylist } from './delete_playlist.ts';
import { showEditPlaylist } from './edit_playlist_screen.tsx';
import { NoPlaylists } from './no_playlists.tsx';
import styles from './playlist_choices.module.css';
import { PlaylistSheet } from './playlist_sheet.tsx';

/**
 * Translation keys for each status. The type check demands an entry for every PlaylistStatus, so a
 * new status fails to compile until it has a text. Validating and pending share one.
 */
const STATUSES = {
  online: 'iptvSelector.statusOnline',
  offline: 'iptvSelector.statusOffline',
  warning: 'iptvSelector.statusDegraded',
  pending: 'iptvSelector.statusPending',
  validating: 'iptvSelector.statusPending',
  maintenance: 'iptvSelector.statusMaintenance',
} as const satisfies Record<PlaylistStatus, string>;

/** Lists all playlists. A tap switches to one, and its menu edits or deletes it. */
export function PlaylistChoices({ onSwitched }: { onSwitched?: () => void }) {
  const { t } = useTranslation();
  const services = usePlaylists();
  const { playlists: store, playlistSwitcher } = services;
  const playlists = useNotifier(store, (p) => p.playlists);
  const activeId = useNotifier(store, (p) => p.activePlaylist?.id);
  // This includes a switch that started before the list was opened.
  const target = useNotifier(playlistSwitcher, (s) => s.nextId);
  const screen = useScreen();

  // `onSwitched` runs only if the switch succeeded and this screen is still there, as the user may
  // have closed it while waiting. After any other outcome the list stays as it is.
  const choose = async ({ id }: Playlist) => {
    const { phase } = await playlistSwitcher.switchPlaylist(id);
    if (phase === 'success' && screen.isMounted()) onSwitched?.();
  };
  // Waits for the menu's answer before opening the next screen, so the edit or delete step follows
  // the menu instead of running inside it. Dismissing the menu without a choice does nothing.
  const showOptions = async (playlist: Playlist) => {
    mediumHaptic();
    const choice = await showAdaptiveSheet<'edit' | 'delete'>(
      screen,
      <PlaylistOptions playlist={playlist} />,
      {
        maxWidth: 400,
      },
    );
    if (choice === 'edit') await showEditPlaylist(screen, playlist);
    if (choice === 'delete') await confirmAndDeletePlaylist(screen, services, t, playlist);
  };
  // Must stay below the hooks: React needs them to run in the same order on each render, also when
  // the list turns empty.
  if (playlists.length === 0) return <NoPlaylists />;
  return (
    <RowGroup isChoice>
      {playlists.map((playlist) => (
        <PlaylistRow
          key={playlist.id}
          playlist={playlist}
          isActive={playlist.id === activeId}
          isTarget={playlist.id === target}
          onChoose={() => void choose(playlist)}
          onOptions={target ? undefined : () => void showOptions(playlist)}
        />
      ))}
    </RowGroup>
  );
}

/**
 * One row with its menu button. `isActive` and `isTarget` are separate, so during a switch the
 * chosen mark can be on one row and the spinner on another.
 */
function PlaylistRow({
  playlist,
  isActive,
  isTarget,
  onChoose,
  onOptions,
}: {
  playlist: Playlist;
  isActive: boolean;
  isTarget: boolean;
  onChoose: () => void;
  /** Undefined while a switch is running. */
  onOptions: (() => void) | undefined;
}) {
  const { t } = useTranslation();
  const { name, type } = playlist;
  // The colour of the light tints the row's icon, while the status and the refusal feed the text
  // below.
  const { status, isRefused, colour } = usePlaylistLight(playlist);
  const subscription = subscriptionOf(playlist);
  // The first match wins: an ended subscription hides everything else, then a refused account,
  // then the status, with 'pending' standing in while none is known. A subscription that is 'over'
  // does not replace the label. It puts its own text in front, so an online playlist shows
  // expired, online and the kind's name.
  const label =
    subscription === 'ended'
      ? 'playlistManagement.expired'
      : isRefused
        ? 'monitoring.accountRefused'
        : STATUSES[status ?? 'pending'];
  return (
    <div className={styles.playlist}>
      <ChoiceRow
        icon="liveTvOn"
        iconColour={colour}
        label={name}
        // Beside the spinner there is room for one line only in most languages.
        detail={
          isTarget
            ? t('iptvSelector.switching')
            : formatLine([
                subscription === 'over' && t('tvV2.settings.playlist.expired'),
                t(label),
                type && PLAYLIST_KINDS[type].name,
              ])
        }
        value={isTarget && <Spinner size={22} colour="var(--light-accent-colour)" />}
        chosen={isActive}
        onChoose={onChoose}
      />
      <IconButton glyph="moreMenu" label={t('iptvSelector.options', { name })} onPress={onOptions} />
    </div>
  );
}

/**
 * Does not act on the playlist itself. Closing the route with 'edit' or 'delete' hands that word
 * to `showOptions`, which is waiting for it.
 */
function PlaylistOptions({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <PlaylistSheet
      glyph="playlistFeatures"
      title={playlist.name}
      subtitle={t('settings.tv.playlist.manageTitle')}
    >
      <RowGroup>
        <OptionRow icon="edit" label={t('playlistManagement.edit')} onPress={() => close('edit')} />
        <OptionRow
          icon="delete"
          label={t('playlistManagement.delete')}
          destructive
          onPress={() => close('delete')}
        />
      </RowGroup>
    </PlaylistSheet>
  );
}
