/*
 * Presents a form that creates a profile or edits an existing one, keeping name, avatar and
 * playlist as local drafts until the viewer saves. Creating, saving and deleting share one submit
 * path, which blocks further saving, waits for the answer, and then closes the route or shows an
 * error with the drafts still in place. The avatar chooser loads its own catalogue and reports the
 * chosen option back to the form. The playlist and delete controls need an existing profile, and a
 * new one passes through the taste wizard before the editor closes.
 */
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { changesOf } from '#core/changes_of.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { heavyHaptic, mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useProfiles } from '../../profile_services.ts';
import type { AvatarCatalogue, AvatarOption, Profile } from '../../services/profile.ts';
import { AvatarCircle } from '../profile_avatar.tsx';
import styles from './profile_editor.module.css';

export interface PlaylistChoice {
  readonly id: string;
  readonly name: string;
  /** Of the light that says how it does. */
  readonly colour: string;
}

/**
 * Counted in code points. A stored name that is already longer raises the limit to its own length:
 * at 26 the field accepts up to 26, and each deletion lowers that ceiling until 20 applies again.
 */
const LONGEST_NAME = 20;

/** Edits a profile, or creates one if none is given. */
export function ProfileEditor({
  profile,
  playlists,
}: {
  profile: Profile | undefined;
  playlists: readonly PlaylistChoice[];
}) {
  const { t } = useTranslation();
  const { profiles, profileLinks } = useProfiles();
  const { close } = useRoute();
  const screen = useScreen();
  // The drafts take their values from `profile` when the editor mounts. A later change of the prop
  // does not overwrite what the viewer has typed.
  const [name, setName] = useState(profile?.name ?? '');
  // Id and address are kept as one value, so the preview cannot show a different picture from the
  // one that is saved.
  const [avatar, setAvatar] = useState({ id: profile?.avatarId ?? null, url: profile?.avatarUrl ?? null });
  const [playlistId, setPlaylistId] = useState(profile?.activePlaylistId ?? null);
  const [isSaving, setIsSaving] = useState(false);
  const canSave = name.trim() !== '' && !isSaving;

  // Takes a request that is already running and reads a truthy answer as success, so a failure has
  // to arrive as a falsy result and not as a rejection. On success `isSaving` stays set while the
  // route closes, which keeps a second press from sending the request again.
  async function submit(request: Promise<unknown>, failureText: string) {
    setIsSaving(true);
    if (await request) return close();
    setIsSaving(false);
    showSnackBar(screen, failureText, { durationMs: 4000, background: 'var(--error-colour)' });
  }

  // The wizard needs the id of the new profile, so it can open only after the creation has
  // succeeded. It is awaited as part of the request, which keeps the editor busy beneath it and
  // closes the editor afterwards. If the screen has gone meanwhile, the wizard is skipped but the
  // profile still counts as created.
  async function createProfile() {
    const created = await profiles.createProfile(name.trim(), avatar.id ?? undefined);
    if (created && screen.isMounted()) await profileLinks.openTasteWizard(screen, created.id);
    return created;
  }

  function saveProfile() {
    // The form can also be submitted from the keyboard, which does not pass the footer button, so
    // the condition has to be tested here as well.
    if (!canSave) return;
    mediumHaptic();
    if (!profile) return void submit(createProfile(), t('contentMessages.cannotCreateProfile'));
    // Avatar and playlist are included only when they have an id, because spreading null adds no
    // member. One that was never chosen is therefore left out instead of being passed as null.
    const changes = changesOf(profile, {
      name: name.trim(),
      ...(avatar.id && { avatarId: avatar.id }),
      ...(playlistId && { activePlaylistId: playlistId }),
    });
    void submit(profiles.updateProfile(profile.id, changes), t('contentMessages.cannotEditProfile'));
  }

  // `name` is the stored name here and hides the draft of the form, so the question names the
  // profile as it was saved, even if the field has been edited since.
  async function confirmDeleteProfile({ id, name }: Profile) {
    const isConfirmed = await showConfirmDialog(screen, {
      title: t('contentMessages.deleteProfile'),
      message: t('contentMessages.deleteProfileConfirm', { name }),
      confirmLabel: t('contentMessages.delete'),
      cancelLabel: t('common.cancel'),
      colour: 'var(--error-colour)',
      icon: 'delete',
    });
    // The screen can disappear while the dialog is open, so this is tested after the wait and
    // before anything is deleted.
    if (!isConfirmed || !screen.isMounted()) return;
    heavyHaptic();
    await submit(profiles.deleteProfile(id), t('contentMessages.cannotDeleteProfile'));
  }

  return (
    <div className={styles.page}>
      <header>
        <IconButton glyph="close" label={t('common.close')} onPress={() => close()} />
        <h1>{t(profile ? 'contentMessages.editProfile' : 'contentMessages.createProfile')}</h1>
      </header>
      <main>
        <form
          className={styles.form}
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and load the page anew.
            event.preventDefault();
            saveProfile();
          }}
        >
          <span className={styles.preview}>
            <AvatarCircle
              key={avatar.url}
              name={name.trim()}
              address={avatar.url}
              colour="var(--accent-colour)"
              radius={60}
            />
          </span>
          <Field label={t('profiles.profileName')}>
            <FormTextField
              value={name}
              // A longer name from another device can be shortened, but is never cut.
              onChange={(typed) =>
                setName(
                  typed.length < name.length
                    ? typed
                    : [...typed].slice(0, Math.max(LONGEST_NAME, [...name].length)).join(''),
                )
              }
              hint={t('profiles.profileNameHint')}
              label={t('profiles.profileName')}
              action="done"
              trailing={
                <small className={styles.counter} dir="ltr">{`${[...name].length}/${LONGEST_NAME}`}</small>
              }
            />
          </Field>
          <Field label={t('profiles.chooseAvatar')}>
            <AvatarChooser selectedId={avatar.id} onSelect={setAvatar} />
          </Field>
          {profile && playlists.length > 0 && (
            <Field label={t('contentMessages.defaultPlaylist')}>
              <PlaylistSelector playlists={playlists} selectedId={playlistId} onSelect={setPlaylistId} />
            </Field>
          )}
          {profile && !profile.isMain && (
            <button
              type="button"
              className={styles.delete}
              disabled={isSaving}
              onClick={() => void confirmDeleteProfile(profile)}
            >
              <AppIcon glyph="delete" size={20} />
              {t('contentMessages.deleteProfileAction')}
            </button>
          )}
        </form>
      </main>
      <footer>
        <ActionButton
          variant="primary"
          label={t(profile ? 'contentMessages.save' : 'contentMessages.create')}
          busy={isSaving}
          onPress={canSave ? saveProfile : undefined}
        />
      </footer>
    </div>
  );
}

/**
 * The generated id ties each section to its own heading, so several fields on one page do not
 * clash.
 */
function Field({ label, children }: { label: string; children: ReactNode }) {
  const id = useId();
  return (
    <section className={styles.field} aria-describedby={id}>
      <h2 id={id}>{label}</h2>
      {children}
    </section>
  );
}

function AvatarChooser({
  selectedId,
  onSelect,
}: {
  selectedId: string | null;
  onSelect: (option: AvatarOption) => void;
}) {
  const { t } = useTranslation();
  const { profiles } = useProfiles();
  // Null means that the answer is still awaited, and an empty map that there is nothing to offer.
  // The two must stay distinct, as they lead to the spinner and to the note.
  const [catalogue, setCatalogue] = useState<AvatarCatalogue | null>(null);
  // `void` drops the promise, since an effect may return only a cleanup function or nothing.
  useEffect(() => void profiles.getAvatars().then(setCatalogue), [profiles]);
  if (!catalogue) return <Spinner colour="var(--accent-colour)" label={t('common.loading')} />;
  if (catalogue.size === 0) return <p className={styles.note}>{t('contentMessages.noAvatarAvailable')}</p>;
  return [...catalogue].map(([category, options]) => (
    <div key={category}>
      <h3 className={styles.note}>{category}</h3>
      <div className={styles.avatars}>
        {options.map((option) => (
          <AvatarChoiceTile
            key={option.id}
            option={option}
            isSelected={option.id === selectedId}
            onTap={() => {
              selectionHaptic();
              onSelect(option);
            }}
          />
        ))}
      </div>
    </div>
  ));
}

const AvatarChoiceTile = ({
  option,
  isSelected,
  onTap,
}: {
  option: AvatarOption;
  isSelected: boolean;
  onTap: () => void;
}) => (
  <button type="button" aria-label={option.name} aria-pressed={isSelected} onClick={onTap}>
    <NetworkImage address={option.url} fallback={<b>{[...option.name][0] ?? '?'}</b>} />
    {isSelected && (
      <i>
        <AppIcon glyph="check" size={24} />
      </i>
    )}
  </button>
);

function PlaylistSelector({
  playlists,
  selectedId,
  onSelect,
}: {
  playlists: readonly PlaylistChoice[];
  selectedId: string | null;
  onSelect: (id: string) => void;
}) {
  const { t } = useTranslation();
  // Undefined when no playlist is chosen or when the chosen one is not in the list. The
  // placeholder option exists only in that case, so a default can be exchanged for another here
  // but not cleared.
  const selected = playlists.find(({ id }) => id === selectedId);
  return (
    <div className={styles.selector}>
      {selected && <i className={styles.status} style={{ background: selected.colour }} />}
      <select
        aria-label={t('contentMessages.defaultPlaylist')}
        value={selected?.id ?? ''}
        onChange={(event) => onSelect(event.target.value)}
      >
        {!selected && <option value="">{t('contentMessages.noPlaylistSelected')}</option>}
        {playlists.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
    </div>
  );
}
