/*
 * Lets a signed-in user choose a new password and then swaps the form for a confirmation page.
 * Submitting first runs the local password check. Only a password that passes goes to the account
 * service, through the shared account form that holds the busy flag and the message. A saved
 * password flips one piece of state that selects the second page, and the button there pops the
 * route stack down to its first page.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormPasswordField } from '#kit/input/form_text_field.tsx';
import { heavyHaptic, lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useAccounts } from '../../accounts_services.ts';
import { validateNewPassword } from '../../services/new_password.ts';
import { useAccountForm } from '../use_account_form.ts';
import { AuthPrimaryButton } from './form/auth_buttons.tsx';
import { AuthPage, AuthSpace } from './form/auth_page.tsx';
import { FormMessage } from './form/form_message.tsx';
import { PasswordOwner } from './form/password_owner.tsx';
import styles from './reset_password_screen.module.css';

/**
 * Turns the result of validateNewPassword into a translation key. A new kind of fault there needs
 * an entry here, or the lookup in save no longer type-checks.
 */
const FAULTS = {
  empty: 'auth.fillAllFields',
  short: 'validation.passwordTooShort',
  different: 'validation.passwordsNotMatch',
} as const;

/** Shown after the link in a recovery e-mail has signed the user in. */
export function ResetPasswordScreen() {
  const { t } = useTranslation();
  const { auth } = useAccounts();
  const screen = useScreen();
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [isDone, setIsDone] = useState(false);
  // The haptic runs with each error message, whether the local check or the request produced it.
  const form = useAccountForm(mediumHaptic);

  const save = async () => {
    // Length is tested before equality, so 'abc' with 'abd' reports 'short' and not 'different'.
    const fault = validateNewPassword(password, confirmation);
    // One text serves both ways to fail: updatePassword resolving with a falsy value, and the call
    // rejecting.
    const failure = t('auth.passwordResetError');
    const isChanged = await form.submit({
      fault: fault && t(FAULTS[fault]),
      send: async () => ((await auth.updatePassword(password)) ? null : failure),
      failure,
    });
    // False also covers a second submit while busy and a screen that went away during the request,
    // so no state is set in those cases.
    if (!isChanged) return;
    heavyHaptic();
    setIsDone(true);
  };
  const goOn = () => {
    lightHaptic();
    // canPop is read again on each turn, so pop has to update it at once for the loop to end.
    while (screen.navigator.canPop) screen.navigator.pop();
  };

  if (isDone)
    return (
      <AuthPage onSubmit={goOn}>
        <AuthSpace weight={2} />
        <Heading
          glyph="check"
          colour="var(--good-colour)"
          title={t('auth.passwordResetSuccess')}
          text={t('auth.passwordResetSuccessMessage')}
        />
        <AuthPrimaryButton label={t('auth.goOn')} />
        <AuthSpace weight={3} />
      </AuthPage>
    );
  return (
    <AuthPage onEdit={form.clearMessage} onSubmit={() => void save()}>
      <AuthSpace weight={2} />
      <Heading
        glyph="lock"
        colour="var(--accent-colour)"
        title={t('auth.resetPassword')}
        text={t('auth.resetPasswordSubtitle')}
      />
      <PasswordOwner />
      <div className={styles.fields}>
        <FormPasswordField
          value={password}
          onChange={setPassword}
          hint={t('auth.newPassword')}
          autoComplete="new-password"
          action="next"
        />
        <FormPasswordField
          value={confirmation}
          onChange={setConfirmation}
          hint={t('auth.confirmNewPassword')}
          autoComplete="new-password"
          action="done"
        />
      </div>
      <FormMessage message={form.message} />
      <div className={styles.save}>
        <AuthPrimaryButton label={t('auth.resetPasswordButton')} isBusy={form.isBusy} />
      </div>
      <AuthSpace weight={3} />
    </AuthPage>
  );
}

const Heading = ({
  glyph,
  colour,
  title,
  text,
}: {
  glyph: Glyph;
  /**
   * A CSS colour value; both callers pass a custom property.
   */
  colour: string;
  title: string;
  text: string;
}) => (
  <header className={styles.heading}>
    <span style={{ color: colour }}>
      <AppIcon glyph={glyph} size={36} />
    </span>
    <h1>{title}</h1>
    <p>{text}</p>
  </header>
);
