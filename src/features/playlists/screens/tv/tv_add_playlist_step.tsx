import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openTvFeedback } from '#features/engagement';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { LabeledPasswordInput } from '#kit/input/labeled_password_input.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';
import { TvPrimaryButton, TvSecondaryButton } from '#kit/input/tv_form_buttons.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { usePlaylists } from '../../playlist_services.ts';
import { readPhoneInput, type TvInputPayload } from '../../services/phone_input.ts';
import type { Playlist } from '../../services/playlist.ts';
import {
  EMPTY_DRAFT,
  isDraftComplete,
  isMacAddress,
  type PlaylistDraft,
} from '../../services/playlist_draft.ts';
import { PLAYLIST_KINDS, PLAYLIST_TYPES } from '../../services/playlist_kinds.ts';
import { freePlaylistName } from '../../services/playlist_links.ts';
import { type ReportFormAction, useAddingPlaylist } from '../use_adding_playlist.ts';
import styles from './tv_add_playlist_step.module.css';

/** Passwords are not trimmed: nobody types a space on a television by mistake. */
const canSubmit = (draft: PlaylistDraft) =>
  draft.name.trim() !== '' &&
  isDraftComplete(draft) &&
  (!PLAYLIST_KINDS[draft.type].login.includes('macAddress') || isMacAddress(draft.macAddress));

/** A new playlist, typed with the remote. */
export function TvAddPlaylistStep({
  onDone,
  setUp,
}: {
  onDone: (playlist: Playlist) => void;
  /** Makes the form a step of the set-up wizard, which can be skipped or filled in from a phone. */
  setUp?: {
    onSkip: () => void;
    report: ReportFormAction;
    phoneInput: (onReceived: (payload: TvInputPayload) => void) => ReactNode;
  };
}) {
  const { t } = useTranslation();
  const { playlists, playlistAdder } = usePlaylists();
  const [draft, setDraft] = useState<PlaylistDraft>(() => ({
    ...EMPTY_DRAFT,
    type: 'm3u',
    name: freePlaylistName(t('addPlaylist.defaultName'), playlists.playlists),
  }));
  // Still offered while the demo itself is being added.
  const [demo] = useState(() => playlistAdder.demo);
  const screen = useScreen();
  const { state, stats, isBusy, add, showError } = useAddingPlaylist(onDone, { isStep: !!setUp });
  useBackInterceptor(() => true, isBusy);
  const link = useFocusNode();
  const username = useFocusNode();
  const password = useFocusNode();
  const macAddress = useFocusNode();
  const submitButton = useFocusNode();

  const change = (changes: Partial<PlaylistDraft>) => {
    if (isBusy) return;
    setDraft((before) => ({ ...before, ...changes }));
    showError(null);
  };
  const field = (name: Exclude<keyof PlaylistDraft, 'type'>) => ({
    value: draft[name],
    onChange: (text: string) => change({ [name]: text }),
  });

  // Input that arrives during an attempt waits here, and is used if that attempt fails.
  const [fromPhone, setFromPhone] = useState<PlaylistDraft | 'incomplete' | null>(null);
  const handlePhoneInput = (payload: TvInputPayload) =>
    setFromPhone((waiting) => readPhoneInput(payload) ?? waiting ?? 'incomplete');
  const applyPhoneInput = useEffectEvent((input: PlaylistDraft | 'incomplete') => {
    setFromPhone(null);
    if (input === 'incomplete') return showError(t('tvInput.incomplete'));
    const filled = { ...input, name: draft.name.trim() || t('addPlaylist.defaultName') };
    setDraft(filled);
    setUp?.report('phone_input', filled.type);
    if (!isDraftComplete(filled)) return showError(t('validation.usernameRequiredXtream'));
    void add(filled);
  });
  useEffect(() => {
    if (fromPhone && !isBusy) applyPhoneInput(fromPhone);
  }, [fromPhone, isBusy]);

  const error = state.kind === 'idle' && state.error;
  const otherDraft = state.kind === 'idle' ? state.otherDraft : null;
  // The message moves the focused button down, in Arabic out of the page.
  useLayoutEffect(() => {
    const { element } = submitButton;
    if (error && element) ensureVisible(element, { alignment: 'nearest', durationMs: 200 });
  }, [error, submitButton]);

  const openFeedback = () => {
    setUp?.report('feedback_open');
    void openTvFeedback(screen, { source: 'tv_onboarding', stats });
  };
  const submit = !isBusy && canSubmit(draft) ? () => void add(draft) : undefined;
  const kind = PLAYLIST_KINDS[draft.type];
  const [firstOfLogin] = kind.login;
  const behindLink = firstOfLogin ? { username, password, macAddress }[firstOfLogin] : submitButton;
  return (
    <div className={styles.page} data-step={setUp ? '' : undefined}>
      <section className={styles.card}>
        <h1>{t('postRegistration.tvAddPlaylistTitle')}</h1>
        <p className={styles.subtitle}>{t('postRegistration.tvAddPlaylistSubtitle')}</p>
        <h2>{t('postRegistration.tvSectionFormat')}</h2>
        <div className={styles.types} data-focus-row>
          {PLAYLIST_TYPES.map((type) => (
            <TvFocusable
              key={type}
              variant="button"
              pressed={type === draft.type}
              autofocus={type === draft.type}
              onActivate={() => type !== draft.type && change({ type })}
            >
              {(focused) => (
                <span
                  className={styles.type}
                  data-state={focused ? 'focused' : type === draft.type ? 'selected' : undefined}
                >
                  <AppIcon glyph={PLAYLIST_KINDS[type].icon} size="1.1em" />
                  {t(PLAYLIST_KINDS[type].plainName)}
                </span>
              )}
            </TvFocusable>
          ))}
        </div>
        <h2>{t('postRegistration.tvSectionDetails')}</h2>
        <div className={styles.fields}>
          <LabeledTextInput
            {...field('name')}
            label={t('addPlaylist.playlistName')}
            leadingIcon="edit"
            keyboardAction="next"
            onSubmitted={() => link.requestFocus()}
          />
          <LabeledTextInput
            {...field('link')}
            focusNode={link}
            label={t(kind.addressLabel)}
            leadingIcon="server"
            keyboardType="address"
            keyboardAction="next"
            onSubmitted={() => behindLink.requestFocus()}
          />
          {kind.login.includes('username') && (
            <>
              <LabeledTextInput
                {...field('username')}
                focusNode={username}
                label={t('addPlaylist.identifier')}
                leadingIcon="person"
                keyboardAction="next"
                onSubmitted={() => password.requestFocus()}
              />
              <LabeledPasswordInput
                {...field('password')}
                focusNode={password}
                label={t('addPlaylist.password')}
                keyboardAction="done"
                onSubmitted={() => submitButton.requestFocus()}
              />
            </>
          )}
          {kind.login.includes('macAddress') && (
            <>
              <LabeledTextInput
                {...field('macAddress')}
                focusNode={macAddress}
                label={t('addPlaylist.macAddress')}
                leadingIcon="television"
                keyboardAction="done"
                onSubmitted={() => submitButton.requestFocus()}
              />
              <p className={styles.note}>{t('postRegistration.macPortalLimited')}</p>
            </>
          )}
        </div>
        {error && <ErrorBox text={error} />}
        <div className={styles.buttons} data-focus-row>
          <TvPrimaryButton
            label={t('postRegistration.validateAndContinue')}
            focusNode={submitButton}
            busy={isBusy}
            onPressed={submit}
          />
          {otherDraft && (
            <TvSecondaryButton
              label={t(otherDraft.link.startsWith('https') ? 'addPlaylist.tryHttps' : 'addPlaylist.tryHttp')}
              onPressed={() => {
                // This button disappears.
                submitButton.requestFocus();
                setDraft(otherDraft);
                void add(otherDraft);
              }}
            />
          )}
          {demo && (
            <TvSecondaryButton
              label={t('addPlaylist.demo')}
              onPressed={isBusy ? undefined : () => void add(demo)}
            />
          )}
          {setUp && (
            <TvSecondaryButton
              label={t('postRegistration.skipNoSubscription')}
              onPressed={isBusy ? undefined : setUp.onSkip}
            />
          )}
          {setUp && stats.failures > 0 && !otherDraft && (
            <TvSecondaryButton
              label={t('feedback.addFailed.tvButton')}
              onPressed={isBusy ? undefined : openFeedback}
            />
          )}
        </div>
        <p className={styles.progress} role="status">
          {state.kind === 'checking' && t('addPlaylist.checking')}
          {state.kind === 'added' && t('addPlaylist.filling')}
          {state.kind === 'idle' && state.error && state.isFindingOut && t('addPlaylist.findingOut')}
        </p>
      </section>
      {setUp?.phoneInput(handlePhoneInput)}
    </div>
  );
}
