/*
 * Holds the two dialogs that can follow a registration: a welcome for an account that is ready,
 * and a request to check the mail for one that still needs confirmation. The first is taken down
 * by the screen that opened it, while the second closes itself.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useBackInterceptor, useRoute } from '#kit/navigation/route_context.ts';
import { DialogCard } from '#kit/overlays/dialog_card.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { AuthPrimaryButton } from './form/auth_buttons.tsx';
import { FAILED, SUCCEEDED } from './form/snack_bar_looks.ts';
import styles from './registration_dialogs.module.css';

export function AccountCreatedDialog({ displayName }: { displayName: string }) {
  const { t } = useTranslation();
  // Claims every back action, so the user cannot dismiss the welcome before its time is up. There
  // is no button either.
  useBackInterceptor(() => true);
  return (
    <DialogCard
      glyph="check"
      title={t('auth.welcome', { name: displayName })}
      text={t('auth.accountCreatedSuccessMessage')}
    />
  );
}

/** Closes when the viewer chooses to sign in, or when the confirmation link signs them in. */
export function CheckEmailDialog({ email }: { email: string }) {
  const { t } = useTranslation();
  const { auth, session } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  // Session changes that leave nobody signed in are ignored. The value from `subscribe` serves as
  // the cleanup of the effect.
  useEffect(() => session.subscribe(() => session.hasSession() && close()), [session, close]);

  // The dialog stays open after success and failure alike, so the mail can be requested again.
  const resend = () =>
    auth.resendSignupEmail(email).then(
      () => showSnackBar(screen, t('registerScreen.emailResentSuccess'), SUCCEEDED),
      (error) => {
        ignoreExpectedFailure(error);
        showSnackBar(screen, t('registerScreen.errorSending'), FAILED);
      },
    );
  return (
    <DialogCard
      glyph="email"
      title={t('registerScreen.checkYourEmail')}
      text={t('registerScreen.verificationEmailSent', { email })}
    >
      <div className={styles.actions}>
        <AuthPrimaryButton label={t('registerScreen.backToLogin')} onPress={() => close()} />
        <button type="button" onClick={() => void resend()}>
          {t('registerScreen.resendEmail')}
        </button>
      </div>
    </DialogCard>
  );
}
