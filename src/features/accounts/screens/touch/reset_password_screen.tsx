import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormPasswordField } from '#kit/input/form_text_field.tsx';
import { heavyHaptic, lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useAccounts } from '../../accounts_services.ts';
import { validateNewPassword } from '../../services/new_password.ts';
import { AuthPrimaryButton } from './form/auth_buttons.tsx';
import { AuthPage, AuthSpace } from './form/auth_page.tsx';
import { FormMessage } from './form/form_message.tsx';
import { PasswordOwner } from './form/password_owner.tsx';
import styles from './reset_password_screen.module.css';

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
  const [state, setState] = useState<'idle' | 'busy' | 'done'>('idle');
  const [error, setError] = useState<string | null>(null);

  const refuse = (text: string) => {
    setError(text);
    mediumHaptic();
  };
  const save = async () => {
    if (state !== 'idle') return;
    const fault = validateNewPassword(password, confirmation);
    if (fault) return refuse(t(FAULTS[fault]));
    setState('busy');
    setError(null);
    const isChanged = await auth.updatePassword(password);
    if (isChanged) heavyHaptic();
    else refuse(t('auth.passwordResetError'));
    setState(isChanged ? 'done' : 'idle');
  };
  const goOn = () => {
    lightHaptic();
    while (screen.navigator.canPop) screen.navigator.pop();
  };

  if (state === 'done')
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
    <AuthPage onEdit={() => setError(null)} onSubmit={() => void save()}>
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
      <FormMessage message={error === null ? null : { kind: 'error', text: error }} />
      <div className={styles.save}>
        <AuthPrimaryButton label={t('auth.resetPasswordButton')} isBusy={state === 'busy'} />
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
