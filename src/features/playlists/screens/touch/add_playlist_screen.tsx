import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AddFailedFeedbackCard, showAddFailedFeedbackSheet } from '#features/engagement';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SegmentedControl } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKeyboardInset } from '#kit/layout/keyboard_inset.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { usePlaylists } from '../../playlist_services.ts';
import type { Playlist, PlaylistType } from '../../services/playlist.ts';
import { isDraftComplete } from '../../services/playlist_draft.ts';
import { PLAYLIST_KINDS, PLAYLIST_TYPES } from '../../services/playlist_kinds.ts';
import { parseXtreamLink } from '../../services/playlist_links.ts';
import { type ReportFormAction, useAddingPlaylist } from '../use_adding_playlist.ts';
import styles from './add_playlist_screen.module.css';
import { PastePlaylistLinkCard } from './paste_playlist_link_card.tsx';
import { PlaylistField } from './playlist_field.tsx';
import { PlaylistKindFields } from './playlist_kind_fields.tsx';
import { usePlaylistForm } from './use_playlist_form.ts';

const RECOMMENDED: PlaylistType = 'xtream';
const TYPES = [RECOMMENDED, ...PLAYLIST_TYPES.filter((type) => type !== RECOMMENDED)].map((value) => ({
  value,
  label: PLAYLIST_KINDS[value].name,
}));

/** The form that adds a playlist from a link, a login or a pasted message. */
export function AddPlaylistScreen({
  setUp,
  onClose,
}: {
  /** Makes the form a step of the set-up wizard, which brings its own heading and its own ways out. */
  setUp?: { heading: ReactNode; links: (isBusy: boolean) => ReactNode; report: ReportFormAction };
  /** Receives the playlist when one was added. */
  onClose: (playlist?: Playlist) => void;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const adding = useAddingPlaylist(onClose, { isStep: !!setUp });
  const { state, stats, isBusy, add } = adding;
  const { draft, setDraft, info, field, changeLink, chooseType, paste, pasteIntoField, submit } =
    usePlaylistForm({
      ...adding,
      firstType: setUp ? 'm3u' : RECOMMENDED,
      report: setUp?.report,
    });
  const otherDraft = state.kind === 'idle' ? state.otherDraft : null;
  const { playlistAdder } = usePlaylists();
  // Still offered while the demo itself is being added.
  const [demo] = useState(() => playlistAdder.demo);
  const form = useRef<HTMLFormElement>(null);
  const keyboard = useKeyboardInset();
  useBackInterceptor(() => true, isBusy);

  const focusLink = () => form.current?.querySelector('input')?.focus();
  const openFeedback = () => {
    setUp?.report('feedback_open');
    void showAddFailedFeedbackSheet(screen, { source: setUp ? 'onboarding' : 'add_playlist', stats });
  };

  const kind = PLAYLIST_KINDS[draft.type];
  const carriesLogin = draft.type === 'm3u' && parseXtreamLink(draft.link) !== null;
  return (
    <form
      ref={form}
      className={styles.page}
      data-step={setUp ? '' : undefined}
      style={{ paddingBottom: keyboard }}
      onSubmit={submit}
      onPaste={pasteIntoField}
      noValidate
    >
      {!setUp && (
        <header>
          <IconButton glyph="back" label={t('common.back')} onPress={isBusy ? undefined : () => onClose()} />
          <h1>{t('addPlaylist.title')}</h1>
        </header>
      )}
      <main>
        {setUp?.heading ?? <p className={styles.intro}>{t('addPlaylist.intro')}</p>}
        <PastePlaylistLinkCard
          onPaste={isBusy ? undefined : () => void paste(focusLink)}
          infoText={info && t(info)}
        />
        <div className={styles.type} inert={isBusy}>
          <SegmentedControl
            options={TYPES}
            value={draft.type}
            onChange={chooseType}
            label={t('addPlaylist.playlistType')}
          />
          <p>
            {t(kind.hint)} {setUp && t(kind.advice)}
          </p>
        </div>
        <PlaylistKindFields
          type={draft.type}
          lastAction="next"
          field={(name) => ({
            ...field(name),
            ...(name === 'link' && {
              onChange: changeLink,
              note: carriesLogin ? t('addPlaylist.m3uCarriesXtream') : undefined,
            }),
          })}
        />
        <PlaylistField
          {...field('name')}
          label={t('addPlaylist.nameOptional')}
          hint={t('addPlaylist.defaultName')}
          action="done"
        />
        {demo && (
          <div className={styles.demo}>
            <ActionButton
              variant="text"
              label={t('addPlaylist.demo')}
              onPress={isBusy ? undefined : () => void add(demo)}
            />
          </div>
        )}
      </main>
      <footer>
        {state.kind === 'idle' && state.error && <ErrorBox text={state.error} />}
        {state.kind === 'idle' && state.error && state.isFindingOut && (
          <p className={styles.progress}>
            <Spinner size={14} stroke={2} />
            {t('addPlaylist.findingOut')}
          </p>
        )}
        {otherDraft && (
          <ActionButton
            variant="text"
            label={t(otherDraft.link.startsWith('https') ? 'addPlaylist.tryHttps' : 'addPlaylist.tryHttp')}
            onPress={() => {
              setDraft(otherDraft);
              void add(otherDraft);
            }}
          />
        )}
        {stats.failures > 0 && state.kind !== 'added' && (
          <AddFailedFeedbackCard isCompact={!setUp} onTap={openFeedback} />
        )}
        {state.kind === 'added' ? (
          <div className={styles.added} role="status">
            <AppIcon glyph="checkCircle" size={24} />
            <p>
              <strong>{t('addPlaylist.added')}</strong>
              {t('addPlaylist.filling')}
            </p>
            <Spinner size={18} stroke={2} />
          </div>
        ) : (
          <ActionButton
            variant="primary"
            busy={state.kind === 'checking'}
            icon="add"
            label={t(state.kind === 'checking' ? 'addPlaylist.checking' : 'addPlaylist.add')}
            onPress={setUp || isDraftComplete(draft) ? () => form.current?.requestSubmit() : undefined}
          />
        )}
        {setUp?.links(isBusy)}
      </footer>
    </form>
  );
}
