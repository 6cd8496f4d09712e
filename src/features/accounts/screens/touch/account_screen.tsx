import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { MdContentCopy } from 'react-icons/md';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openDownloadsScreen } from '#features/downloads';
import { ProfileAvatar, useProfiles } from '#features/profiles';
import { MeActionTile, TileDivider } from '#features/settings';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { showToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../accounts_services.ts';
import styles from './account_screen.module.css';
import { ChangePasswordDialog } from './change_password_dialog.tsx';
import { confirmDeleteAccount, confirmSignOut } from './leave_account.ts';
import { PartnerCodeDialog } from './partner_code_dialog.tsx';

const DIMMED = '#ffffff99';
const RED = '#ef4444';

/** The account actions. The surrounding page supplies the title and the back button. */
export function AccountScreen({
  onSwitchProfile,
  onPairTv,
}: {
  onSwitchProfile: () => void;
  onPairTv: () => void;
}) {
  const { t, i18n: texts } = useTranslation();
  const { auth, session, feedback, pushNotifications, pushPermission } = useAccounts();
  const { profiles } = useProfiles();
  const screen = useScreen();
  const user = useNotifier(session, (s) => s.currentSession()?.user);
  const profile = useNotifier(profiles, (p) => p.active);
  const isLeaving = useRef(false);

  const leave = async (confirm: typeof confirmSignOut) => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    // Signing out unmounts this screen, so later messages are shown over the next one.
    const { navigator, toasts, snackBars } = screen;
    await confirm({
      auth,
      session,
      feedback,
      pushNotifications,
      pushPermission,
      texts,
      navigator,
      toasts,
      snackBars,
    });
    isLeaving.current = false;
  };
  return (
    <section className={styles.account}>
      {user && !user.is_anonymous && user.email && <LoginEmail email={user.email} />}
      <MeActionTile
        icon={profile ? <ProfileAvatar profile={profile} radius={11} /> : 'person'}
        accent={DIMMED}
        label={t('profiles.switchProfile')}
        value={profile?.name}
        chevron
        onTap={onSwitchProfile}
      />
      <TileDivider />
      <MeActionTile icon="television" accent={DIMMED} label={t('pairing.pairTv')} chevron onTap={onPairTv} />
      <TileDivider />
      <MeActionTile
        icon="share"
        accent={DIMMED}
        label={t('auth.partnerCodeTitle')}
        chevron
        onTap={() => void screen.navigator.push(<PartnerCodeDialog />, cardRoute)}
      />
      <TileDivider />
      <MeActionTile
        icon="downloads"
        accent={DIMMED}
        label={t('downloads.screenTitle')}
        chevron
        onTap={() => openDownloadsScreen(screen)}
      />
      <TileDivider />
      {user && !user.is_anonymous && (
        <>
          <MeActionTile
            icon="lock"
            accent={DIMMED}
            label={t('account.changePassword')}
            chevron
            onTap={() => void screen.navigator.push(<ChangePasswordDialog />, cardRoute)}
          />
          <TileDivider />
        </>
      )}
      <div className={styles.dangerous}>
        <MeActionTile
          icon="signOut"
          accent={RED}
          label={t('account.signOut')}
          onTap={() => void leave(confirmSignOut)}
        />
        <TileDivider />
        <MeActionTile
          icon="deleteAccount"
          accent={RED}
          label={t('account.deleteAccount')}
          onTap={() => void leave(confirmDeleteAccount)}
        />
      </div>
    </section>
  );
}

function LoginEmail({ email }: { email: string }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const copy = async () => {
    await navigator.clipboard.writeText(email);
    showToast(screen, t('account.emailCopied'), { durationMs: 2000 });
  };
  return (
    <div className={styles.email}>
      <h2>{t('account.loginEmail')}</h2>
      <div>
        <p dir="ltr">{email}</p>
        <button
          type="button"
          aria-label={t('account.copyEmail')}
          onClick={() => void copy().catch(ignoreExpectedFailure)}
        >
          <MdContentCopy size={18} aria-hidden />
        </button>
      </div>
    </div>
  );
}
