/*
 * Lists the account actions in three groups of rows and keeps them in step with the session and
 * the active profile through notifiers. Some rows call back to the surrounding page, others push a
 * dialog or open a screen through the screen context. Signing out and deleting the account both
 * pass through `leave`, which admits one of them at a time. The rows for the e-mail address and
 * the password depend on the kind of user.
 */
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openDownloadsScreen } from '#features/downloads';
import { ProfileAvatar, useProfiles } from '#features/profiles';
import { OptionRow } from '#kit/controls/choices.tsx';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { showToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../accounts_services.ts';
import styles from './account_screen.module.css';
import { ChangePasswordDialog } from './change_password_dialog.tsx';
import { confirmDeleteAccount, confirmSignOut } from './leave_account.ts';
import { PartnerCodeDialog } from './partner_code_dialog.tsx';

/** The account actions. The surrounding page supplies the title and the back button. */
export function AccountScreen({
  onSwitchProfile,
  onPairTv,
}: {
  onSwitchProfile: () => void;
  onPairTv: () => void;
}) {
  const { t } = useTranslation();
  const services = useAccounts();
  const { profiles } = useProfiles();
  const screen = useScreen();
  // Undefined without a session. The rows for members then disappear while the others stay.
  const user = useNotifier(services.session, (s) => s.currentSession()?.user);
  const profile = useNotifier(profiles, (p) => p.active);
  // A guest has a session and a user as well, so the presence of a user is not enough: with
  // `is_anonymous` true this is false, and neither the e-mail row nor the password row is shown.
  const isMember = user && !user.is_anonymous;
  // A ref changes at once, whereas state would keep its old value until the next render and let a
  // quick second press through.
  const isLeaving = useRef(false);

  // Both flows have the same signature, so one guard covers both: pressing delete while the
  // sign-out flow is still pending returns here without opening a second dialog.
  const leave = async (confirm: typeof confirmSignOut) => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    await confirm(services);
    isLeaving.current = false;
  };
  return (
    <RowPage>
      <RowGroup>
        {isMember && user.email && <LoginEmail email={user.email} />}
        <OptionRow
          icon={profile ? <ProfileAvatar profile={profile} radius={11} /> : 'person'}
          label={t('profiles.switchProfile')}
          value={profile?.name}
          chevron
          onPress={onSwitchProfile}
        />
        {isMember && (
          <OptionRow
            icon="lock"
            iconColour="#f59e0b"
            label={t('account.changePassword')}
            chevron
            onPress={() => void screen.navigator.push(<ChangePasswordDialog />, cardRoute)}
          />
        )}
      </RowGroup>
      <RowGroup>
        <OptionRow
          icon="television"
          iconColour="#06b6d4"
          label={t('pairing.pairTv')}
          chevron
          onPress={onPairTv}
        />
        <OptionRow
          icon="share"
          iconColour="var(--favourite-colour)"
          label={t('auth.partnerCodeTitle')}
          chevron
          onPress={() => void screen.navigator.push(<PartnerCodeDialog />, cardRoute)}
        />
        <OptionRow
          icon="downloads"
          iconColour="#7b61ff"
          label={t('downloads.screenTitle')}
          chevron
          onPress={() => openDownloadsScreen(screen)}
        />
      </RowGroup>
      <RowGroup>
        <OptionRow
          icon="signOut"
          label={t('account.signOut')}
          destructive
          onPress={() => void leave(confirmSignOut)}
        />
        <OptionRow
          icon="deleteAccount"
          label={t('account.deleteAccount')}
          destructive
          onPress={() => void leave(confirmDeleteAccount)}
        />
      </RowGroup>
    </RowPage>
  );
}

function LoginEmail({ email }: { email: string }) {
  const { t } = useTranslation();
  const screen = useScreen();
  // `navigator` is the browser's global here, not the navigator of the screen. The toast waits for
  // the clipboard, so a refused write rejects before it and the caller's `catch` receives the
  // failure instead.
  const copy = async () => {
    await navigator.clipboard.writeText(email);
    showToast(screen, t('account.emailCopied'), { durationMs: 2000 });
  };
  // The `bdi` with a fixed direction keeps the address readable from left to right when the
  // interface language runs from right to left.
  return (
    <OptionRow
      icon="email"
      iconColour="#8b7fff"
      label={t('account.loginEmail')}
      detail={
        <bdi dir="ltr" className={styles.email}>
          {email}
        </bdi>
      }
      trailing={
        <IconButton
          glyph="copy"
          label={t('account.copyEmail')}
          onPress={() => void copy().catch(ignoreExpectedFailure)}
        />
      }
    />
  );
}
