/*
 * Builds the account section of the television settings: profile switch, language chips, clearing
 * the history, sign-out and account deletion. The panel itself only renders rows, while two hooks
 * supply the actions behind the last three. Each of those actions asks for confirmation before it
 * calls a service, and stops without any effect when the viewer declines. Outcomes are reported by
 * toast for the history and by a dialog for a failed deletion.
 */
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { showExitFeedbackDialog } from '#features/engagement';
import { useLibrary } from '#features/library';
import { ProfileAvatar, useProfiles } from '#features/profiles';
import { APP_LANGUAGES } from '#features/settings';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { showTvConfirmDialog } from '#kit/tv_dialogs/tv_dialogs.tsx';
import { TvChoiceChip, TvOptionRow, TvRowGroup, TvRowList } from '#kit/tv_dialogs/tv_rows.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../accounts_services.ts';
import { deleteAccountWithProgress, signOutWithProgress } from '../leaving.ts';
import styles from './tv_account_panel.module.css';

/** Account and profiles in the settings of the television. */
export function TvAccountPanel({ onSwitchProfile }: { onSwitchProfile: () => void }) {
  // The current language of i18next marks the selected chip and gives the list its first index, so
  // both follow the language in use and not a copy kept here.
  const { t, i18n: texts } = useTranslation();
  const { appLanguage } = useAccounts();
  // There may be no active profile, so the row below leaves out the avatar and shows an empty name
  // in that case.
  const profile = useNotifier(useProfiles().profiles, (p) => p.active);
  // The avatar takes its radius as a number, so the scale is applied by hand: at a factor of 1.5
  // the 16 becomes 24.
  const scale = useTvScaleFactor();
  const { signOut, deleteAccount } = useLeaving();
  const clearHistory = useClearHistory();
  return (
    <>
      <TvRowList>
        <TvOptionRow
          icon={profile && <ProfileAvatar profile={profile} radius={16 * scale} />}
          label={<bdi>{profile?.name}</bdi>}
          value={t('profiles.switchProfile')}
          onActivate={onSwitchProfile}
        />
      </TvRowList>
      <TvRowGroup title={t('tvV2.settings.account.languageKicker')}>
        <TvFocusList
          firstIndex={APP_LANGUAGES.findIndex(({ code }) => code === texts.language)}
          className={styles.languages}
        >
          {APP_LANGUAGES.map(({ code, name, shortName = name }) => (
            <TvChoiceChip
              key={code}
              label={shortName}
              language={code}
              selected={code === texts.language}
              onActivate={() => void appLanguage.change(code).catch(ignoreExpectedFailure)}
            />
          ))}
        </TvFocusList>
      </TvRowGroup>
      <TvRowList>
        <TvOptionRow
          label={t('settings.clearHistory.title')}
          detail={t('settings.clearHistory.subtitle')}
          onActivate={() => void clearHistory()}
        />
        <TvOptionRow label={t('account.signOut')} onActivate={() => void signOut()} />
        <TvOptionRow
          label={t('account.deleteAccount')}
          detail={t('tvV2.settings.account.deleteSub')}
          destructive
          onActivate={() => void deleteAccount()}
        />
      </TvRowList>
    </>
  );
}

/**
 * Returns the action itself, so that the row can start it without knowing about the dialog or the
 * toasts.
 */
function useClearHistory() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { clearViewingHistory } = useLibrary();
  return async () => {
    const isSure = await showTvConfirmDialog(screen, {
      title: t('settings.clearHistory.confirmTitle'),
      body: t('settings.clearHistory.confirmBody'),
      confirmLabel: t('settings.clearHistory.confirm'),
      cancelLabel: t('settings.clearHistory.cancel'),
    });
    if (!isSure) return;
    // The result of clearViewingHistory decides which toast appears: truthy means done, anything
    // else means failed.
    if (await clearViewingHistory()) showSuccessToast(screen, t('settings.clearHistory.done'));
    else showErrorToast(screen, t('settings.clearHistory.failed'));
  };
}

/**
 * Sign-out and account deletion. Both end the session, after which the application shows the sign-in page.
 */
function useLeaving() {
  const { t } = useTranslation();
  const services = useAccounts();
  const screen = useScreen();

  // Nothing follows the sign-out here, because the page changes once the session has ended.
  const signOut = async () => {
    const isSure = await showTvConfirmDialog(screen, {
      title: t('settings.tv.profile.signOutQuestion'),
      body: t('tvV2.settings.account.signOutBody'),
      confirmLabel: t('account.signOut'),
    });
    if (isSure) await signOutWithProgress(services);
  };
  // Runs in a fixed order: reasons, confirmation, deletion, and a notice if that failed. Leaving
  // either of the first two dialogs ends it before the service is called.
  const deleteAccount = async () => {
    // The reasons are asked for first because they travel with the deletion request; after it
    // there would be no session left to send them from.
    const reasons = await showExitFeedbackDialog(screen);
    // A falsy result means that there is nothing to go on with, so the account stays.
    if (!reasons) return;
    const isSure = await showTvConfirmDialog(screen, {
      title: t('tvV2.settings.account.deleteTitle'),
      body: t('tvV2.settings.account.deleteBody'),
      confirmLabel: t('settings.tv.profile.deleteAccountConfirmBtn'),
    });
    if (!isSure) return;
    // The viewer is not asked for a free text here, so the message is sent empty.
    const { success } = await deleteAccountWithProgress(services, { reasons, message: '' });
    if (success) return;
    // The confirmation dialog serves as a plain notice here: one button, no destructive styling,
    // and its answer is ignored.
    await showTvConfirmDialog(screen, {
      title: t('settings.tv.profile.deleteAccountFailedTitle'),
      body: t('tvV2.settings.account.deleteFailed'),
      confirmLabel: t('common.close'),
      hasCancelButton: false,
      isDestructive: false,
    });
  };
  return { signOut, deleteAccount };
}
