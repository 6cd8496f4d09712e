/*
 * Conducts the television dialogs for adding, renaming, re-picturing and deleting a profile, one
 * awaited step after another. Each flow gets the screen, the store and the translator in one
 * object, asks its questions, sends a single request to the store and reports the outcome in a
 * toast. An unanswered question ends the flow without a request, except for the avatar step of
 * adding, which may be skipped. Nothing is kept between calls, so the picker sees the changes
 * through the store.
 */
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showErrorToast, showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { presentTvDialog } from '#kit/tv_dialogs/tv_dialog_frame.tsx';
import { showTvConfirmDialog, showTvMenuDialog } from '#kit/tv_dialogs/tv_dialogs.tsx';
import { showTvTextInputDialog } from '#kit/tv_dialogs/tv_text_input_dialog.tsx';
import type { AvatarOption, Profile } from '../../services/profile.ts';
import type { ProfileStore } from '../../stores/profile_store.ts';
import { AvatarCircle } from '../profile_avatar.tsx';
import styles from './tv_profile_picker.module.css';

/**
 * `Required` makes the optional members of the context mandatory, so no step has to check whether
 * one is present.
 */
interface Flow {
  screen: Required<ScreenContext>;
  profiles: ProfileStore;
  t: TFunction;
}

/**
 * Given to the text dialog as its limit. A name of 24 made here still opens uncut in the phone
 * editor, whose own limit for typing is 20.
 */
const LONGEST_NAME = 24;

/** Returns the new profile, or null if there is none. */
export async function addProfileOnTv(flow: Flow) {
  const { screen, profiles, t } = flow;
  const name = await askForName(flow, {
    title: t('profiles.addProfileTitle'),
    confirmLabel: t('profiles.addProfileCreate'),
    initialText: '',
  });
  if (!name) return null;
  // Dismissing this dialog does not cancel the addition: the avatar is then undefined, and the
  // profile is created without one.
  const avatar = await pickTvAvatar(flow);
  // Two dialogs have been open by now, so the screen may be gone. In that case nothing is created.
  if (!screen.isMounted()) return null;
  const created = await profiles.createProfile(name, avatar?.id);
  if (created) showSuccessToast(screen, t('profiles.addProfileSuccess'));
  else showErrorToast(screen, t('profiles.addProfileError'));
  return created;
}

export async function manageProfileOnTv(flow: Flow, profile: Profile) {
  const { screen, t } = flow;
  // The menu answers with an index into this array, so keeping title and action in one entry lets
  // entries be reordered without a mismatch.
  const actions = [
    { title: t('profiles.rename'), run: renameOnTv },
    { title: t('profiles.changeAvatar'), run: changeAvatarOnTv },
    { title: t('profiles.delete'), run: deleteOnTv, isDestructive: true },
  ];
  const chosen = await showTvMenuDialog(screen, { title: profile.name, subtitle: '', options: actions });
  // Compared with undefined and not tested for truth, because index 0 is a real choice, renaming.
  if (chosen !== undefined) await actions[chosen]?.run(flow, profile);
}

async function renameOnTv(flow: Flow, profile: Profile) {
  const { profiles, t } = flow;
  const name = await askForName(flow, {
    title: t('profiles.renameTitle'),
    confirmLabel: t('profiles.rename'),
    initialText: profile.name,
  });
  // An unchanged name ends here, with neither a request nor a toast.
  if (name && name !== profile.name)
    await report(flow, profiles.updateProfile(profile.id, { name }), t('profiles.renamed'));
}

async function changeAvatarOnTv(flow: Flow, profile: Profile) {
  const avatar = await pickTvAvatar(flow);
  if (avatar)
    await report(
      flow,
      flow.profiles.updateProfile(profile.id, { avatarId: avatar.id }),
      flow.t('profiles.avatarUpdated'),
    );
}

async function deleteOnTv(flow: Flow, { id, name, isMain }: Profile) {
  const { screen, profiles, t } = flow;
  // The menu lists deletion for the main profile too, so the refusal is made here, before any
  // question is asked.
  if (isMain) return showInfoToast(screen, t('profiles.cannotDeleteMain'));
  const isConfirmed = await showTvConfirmDialog(screen, {
    title: t('profiles.deleteConfirmTitle'),
    body: t('profiles.deleteConfirmMessage', { name }),
    confirmLabel: t('profiles.delete'),
  });
  if (isConfirmed) await report(flow, profiles.deleteProfile(id), t('profiles.deleted'));
}

/**
 * The request is already under way when it arrives. Any truthy answer counts as success, be it a
 * profile or plain true.
 */
async function report({ screen, t }: Flow, request: Promise<unknown>, successText: string) {
  if (await request) showSuccessToast(screen, successText);
  else showErrorToast(screen, t('profiles.manageError'));
}

const askForName = (
  { screen, t }: Flow,
  question: { title: string; confirmLabel: string; initialText: string },
) =>
  showTvTextInputDialog(screen, {
    ...question,
    label: t('profiles.addProfileHint'),
    maxLength: LONGEST_NAME,
    isRequired: true,
  });

/** Resolves with undefined if the chooser is dismissed, or if there are no avatars. */
async function pickTvAvatar({ screen, profiles, t }: Flow) {
  // The dialog shows a single grid, so the categories are dropped: groups of 3 and 4 avatars
  // become 7 tiles, still in the catalogue's order.
  const options = [...(await profiles.getAvatars()).values()].flat();
  if (options.length === 0) {
    showInfoToast(screen, t('contentMessages.noAvatarAvailable'));
    return undefined;
  }
  return presentTvDialog<AvatarOption>(screen, { width: 620, content: <AvatarChooser options={options} /> });
}

/**
 * Runs inside the dialog's own route, so closing with an option is what answers the promise that
 * `pickTvAvatar` returns. The first tile takes the focus to give the remote control a starting
 * point.
 */
function AvatarChooser({ options }: { options: readonly AvatarOption[] }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const scale = useTvScaleFactor();
  return (
    <>
      <h2>{t('profiles.changeAvatar')}</h2>
      <div className={styles.avatars}>
        {options.map((option, index) => (
          <TvFocusable
            key={option.id}
            label={option.name}
            autofocus={index === 0}
            onActivate={() => close(option)}
          >
            {(focused) => (
              <span className={styles.option} data-focused={focused || undefined}>
                <AvatarCircle name={option.name} address={option.url} colour="#424242" radius={36 * scale} />
              </span>
            )}
          </TvFocusable>
        ))}
      </div>
    </>
  );
}
