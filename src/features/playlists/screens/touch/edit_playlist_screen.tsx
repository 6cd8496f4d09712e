import { type FormEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { pause } from '#core/wait_at_most.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { SegmentedControl } from '#kit/controls/choices.tsx';
import { TintedChip } from '#kit/controls/small_controls.tsx';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { usePlaylists } from '../../playlist_services.ts';
import type { Playlist } from '../../services/playlist.ts';
import {
  changesForType,
  type DraftFaults,
  draftFaults,
  hasFaults,
  isDraftComplete,
  type PlaylistDraft,
  withLoginOfLink,
} from '../../services/playlist_draft.ts';
import { PLAYLIST_KINDS, PLAYLIST_TYPES } from '../../services/playlist_kinds.ts';
import styles from './edit_playlist_screen.module.css';
import { PlaylistField } from './playlist_field.tsx';
import { PlaylistKindFields } from './playlist_kind_fields.tsx';
import { PlaylistSheet } from './playlist_sheet.tsx';

const TYPES = PLAYLIST_TYPES.map((value) => ({ value, label: PLAYLIST_KINDS[value].name }));
const SHORTEST_NAME = 3;
const SHOWN_SAVED_MS = 1500;

/** Resolves with the updated playlist, or with nothing when it was not changed. */
export const showEditPlaylist = (screen: ScreenContext, playlist: Playlist) =>
  showAdaptiveSheet<Playlist>(screen, <EditPlaylistScreen playlist={playlist} />, { heightFactor: 0.9 });

type Outcome =
  { kind: 'editing'; error: string | null } | { kind: 'saving' } | { kind: 'saved'; name: string };

function EditPlaylistScreen({ playlist }: { playlist: Playlist }) {
  const { t } = useTranslation();
  const { playlists } = usePlaylists();
  const screen = useScreen();
  const { close } = useRoute();
  const form = useRef<HTMLFormElement>(null);
  const [draft, setDraft] = useState<PlaylistDraft>({
    type: playlist.type ?? 'm3u',
    name: playlist.name,
    link: playlist.url,
    username: playlist.username ?? '',
    password: '',
    macAddress: playlist.macAddress ?? '',
  });
  const [faults, setFaults] = useState<DraftFaults>({});
  const [outcome, setOutcome] = useState<Outcome>({ kind: 'editing', error: null });
  const isBusy = outcome.kind !== 'editing';

  const change = (changes: Partial<PlaylistDraft>) => {
    setDraft((before) => ({ ...before, ...changes }));
    setFaults({});
    setOutcome({ kind: 'editing', error: null });
  };
  const refuse = (error: string) => {
    mediumHaptic();
    setOutcome({ kind: 'editing', error });
  };
  const save = async (event: FormEvent) => {
    event.preventDefault();
    if (isBusy) return;
    const whole = withLoginOfLink(draft);
    const found = { ...draftFaults(whole), name: nameFault(whole.name) };
    setDraft(whole);
    setFaults(found);
    if (hasFaults(found)) return refuse(t('addPlaylist.correctFormErrors'));
    setOutcome({ kind: 'saving' });
    lightHaptic();
    const { type, name, link } = whole;
    const result = await playlists.updatePlaylist(playlist.id, {
      type,
      name: name.trim(),
      url: link.trim(),
      ...Object.fromEntries(PLAYLIST_KINDS[type].login.map((name) => [name, whole[name].trim()])),
    });
    if (!screen.isMounted()) return;
    if (!result.success) return refuse(result.error);
    setOutcome({ kind: 'saved', name: result.data.name });
    lightHaptic();
    await pause(SHOWN_SAVED_MS);
    if (screen.isMounted()) close(result.data);
  };

  const field = (name: Exclude<keyof PlaylistDraft, 'type'>) => ({
    value: draft[name],
    onChange: (text: string) => change({ [name]: text }),
    disabled: isBusy,
    fault: faults[name] && t(faults[name]),
  });
  const { login, sectionTitle } = PLAYLIST_KINDS[draft.type];
  const isComplete = draft.name.trim() !== '' && isDraftComplete(draft);
  return (
    <PlaylistSheet
      glyph="edit"
      title={t('editPlaylist.title')}
      subtitle={t('editPlaylist.subtitle')}
      footer={
        <>
          {outcome.kind === 'editing' && outcome.error && <ErrorBox text={outcome.error} />}
          {outcome.kind === 'saving' && (
            <div className={styles.validating} role="status">
              <Spinner size={22} colour="var(--light-accent-colour)" />
              <p>
                <strong>{t('addPlaylist.validating')}</strong>
                {t('addPlaylist.validatingSubtitle')}
              </p>
            </div>
          )}
          {outcome.kind === 'saved' && (
            <p className={styles.saved} role="status">
              <AppIcon glyph="checkCircle" size={20} />
              {t('editPlaylist.updatedSuccess', { name: outcome.name })}
            </p>
          )}
          <ActionButton
            variant="primary"
            icon="check"
            label={t('editPlaylist.saveChanges')}
            busy={outcome.kind === 'saving'}
            onPress={!isBusy && isComplete ? () => form.current?.requestSubmit() : undefined}
          />
        </>
      }
    >
      <form ref={form} className={styles.form} onSubmit={(event) => void save(event)} noValidate>
        <Divider label={t('addPlaylist.playlistType')} />
        <div inert={isBusy}>
          <SegmentedControl
            options={TYPES}
            value={draft.type}
            onChange={(type) => change(changesForType(type))}
            label={t('addPlaylist.playlistType')}
          />
        </div>
        <Divider label={t('addPlaylist.information')} />
        <PlaylistField
          {...field('name')}
          label={t('addPlaylist.playlistName')}
          hint={t('addPlaylist.defaultName')}
          action="next"
        />
        <Divider label={sectionTitle ? t(sectionTitle) : 'URL'} />
        {login.includes('password') && <TintedChip>{t('editPlaylist.securityNotice')}</TintedChip>}
        <PlaylistKindFields type={draft.type} lastAction="done" field={field} />
      </form>
    </PlaylistSheet>
  );
}

function nameFault(name: string): DraftFaults['name'] {
  const { length } = name.trim();
  if (length === 0) return 'editPlaylist.nameRequired';
  return length < SHORTEST_NAME ? 'editPlaylist.minChars' : undefined;
}

const Divider = ({ label }: { label: string }) => (
  <h3 className={styles.divider}>
    <span>{label}</span>
  </h3>
);
