/*
 * Signs a user in by e-mail and password or through Apple or Google, with one form state shared by
 * the three ways. Each button ends in `signIn`, which notes the chosen way and hands the request
 * to `form.submit`. The flags derived from that way and from the session decide which button spins
 * and which are disabled. Apple and Google may continue in the browser, so the page then waits for
 * a session to appear or for the viewer to return. Registration is a separate screen pushed on
 * top.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AuthResult } from '#core/auth/auth_service.ts';
import { FormPasswordField, FormTextField } from '#kit/input/form_text_field.tsx';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { useScreen } from '#kit/screen_context.ts';
import logo from '#kit/theme/logo.svg';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../accounts_services.ts';
import { useAccountForm } from '../use_account_form.ts';
import styles from './auth_screen.module.css';
import { ForgotPasswordDialog } from './forgot_password_dialog.tsx';
import { AuthPrimaryButton, AuthSocialButton } from './form/auth_buttons.tsx';
import { AuthLanguageStrip } from './form/auth_language_strip.tsx';
import { AuthPage, AuthSpace, Entering } from './form/auth_page.tsx';
import { FormMessage } from './form/form_message.tsx';
import { useReturn } from './form/use_return.ts';
import { useShake } from './form/use_shake.ts';
import { RegisterScreen } from './register_screen.tsx';
import { slideInRoute } from './slide_in_route.tsx';

/**
 * The three ways of signing in. The last two can leave the application for the browser, which is
 * what `isOutside` stands for.
 */
type Way = 'email' | 'apple' | 'google';

export interface AuthScreenProps {
  /** Resolves once the next page has replaced this one. */
  onSignedIn: () => Promise<void>;
  /** Called when a new account is signed in and needs no e-mail confirmation. */
  onRegistered: (displayName: string) => void;
}

export function AuthScreen({ onSignedIn, onRegistered }: AuthScreenProps) {
  const { t } = useTranslation();
  const { auth, session } = useAccounts();
  const screen = useScreen();
  // A link from an e-mail or the browser can sign in too; the next page is then about to appear.
  const isSignedIn = useNotifier(session, (s) => s.hasSession());
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  // Keeps its value after an attempt has ended, so it says nothing on its own about whether one is
  // running; `way` combines it with the form's state.
  const [chosenWay, setChosenWay] = useState<Way>('email');
  const [fields, shake] = useShake<HTMLDivElement>();
  const form = useAccountForm(() => {
    shake();
    mediumHaptic();
  });
  // After a Google attempt has ended, `chosenWay` is still 'google', but `isBusy` is false and
  // this is null, so no button spins.
  const way = form.isBusy ? chosenWay : null;
  const isOutside = way === 'apple' || way === 'google';
  // A session alone also locks the page, so no second sign-in can start while the next page is
  // still on its way.
  const isBusy = form.isBusy || isSignedIn;
  // Counts as away only for Apple and Google. Once the window is focused or visible again,
  // `useReturn` waits two seconds for the link before it releases the form. Any end of the attempt
  // makes `isOutside` false and cancels that timer.
  useReturn(isOutside, form.release);

  // The way is stored together with the submission so that the spinner lands on the pressed
  // button. Only the e-mail way passes a `fault`, because the other two have no input to check.
  const signIn = (chosen: Way, ask: () => Promise<AuthResult>, failure: string, fault?: string | null) => {
    if (isBusy) return;
    setChosenWay(chosen);
    void form.submit({
      fault,
      // Resolves to the text of the error, or to null after success.
      async send() {
        const result = await ask();
        // No error message means that the sign-in continues in the browser.
        if (!result.success) return result.errorMessage;
        // Awaited so that this request stays pending until the next page has replaced this one.
        await onSignedIn();
        return null;
      },
      failure,
    });
  };
  // An empty field takes precedence over a malformed address. With a password typed, "" gives the
  // message about filling all fields, "anna" the one about a valid address, and " a@b " passes as
  // "a@b". The password is not trimmed, since spaces can belong to it.
  const signInWithEmail = () => {
    const address = email.trim();
    const faultOfAddress = address.includes('@') ? null : t('auth.enterValidEmail');
    const fault = address && password ? faultOfAddress : t('auth.fillAllFields');
    signIn('email', () => auth.signInWithEmail(address, password), t('auth.unableToConnect'), fault);
  };

  // The primary button has no `onPress`, so a click on it submits the form and arrives at
  // `signInWithEmail`, as the Enter key does. When a session exists, that button alone shows the
  // spinner, whichever way was chosen: with 'google' and `isSignedIn`, the Google button stops
  // spinning but stays disabled.
  return (
    <AuthPage entryMs={1200} onEdit={form.clearMessage} onSubmit={signInWithEmail}>
      <div className={styles.languages}>
        <AuthLanguageStrip />
      </div>
      <AuthSpace weight={2} />
      <header className={styles.header}>
        <Entering delayMs={0} className={styles.logo}>
          <img src={logo} alt="" />
        </Entering>
        <Entering delayMs={100}>
          <h1>Korvello</h1>
        </Entering>
        <Entering delayMs={150}>
          <p>{t('app.tagline')}</p>
        </Entering>
      </header>
      <div ref={fields} className={styles.fields}>
        <Entering delayMs={250}>
          <FormTextField
            value={email}
            onChange={setEmail}
            hint={t('auth.email')}
            type="email"
            autoComplete="username"
            action="next"
          />
        </Entering>
        <Entering delayMs={320}>
          <FormPasswordField
            value={password}
            onChange={setPassword}
            hint={t('auth.password')}
            autoComplete="current-password"
            action="done"
          />
        </Entering>
      </div>
      <Entering delayMs={500} className={styles.forgot}>
        <button type="button" onClick={() => void screen.navigator.push(<ForgotPasswordDialog />, cardRoute)}>
          {t('auth.forgotPassword')}
        </button>
      </Entering>
      <Entering delayMs={420}>
        <AuthPrimaryButton
          label={t('auth.signIn')}
          isBusy={way === 'email' || isSignedIn}
          isEnabled={!isOutside}
        />
      </Entering>
      <FormMessage message={form.message} />
      <Entering delayMs={580} className={styles.divider}>
        {t('auth.orContinueWith')}
      </Entering>
      <div className={styles.others}>
        <Entering delayMs={660}>
          <AuthSocialButton
            provider="apple"
            label={t('auth.continueWithApple')}
            isBusy={way === 'apple' && !isSignedIn}
            isEnabled={!isBusy}
            onPress={() => signIn('apple', () => auth.signInWithApple(), t('auth.appleSignInError'))}
          />
        </Entering>
        <Entering delayMs={730}>
          <AuthSocialButton
            provider="google"
            label={t('auth.continueWithGoogle')}
            isBusy={way === 'google' && !isSignedIn}
            isEnabled={!isBusy}
            onPress={() => signIn('google', () => auth.signInWithGoogle(), t('auth.googleSignInError'))}
          />
        </Entering>
      </div>
      <AuthSpace weight={3} />
      <Entering delayMs={820} className={styles.signUp}>
        {isOutside && !isSignedIn ? (
          <p role="status">{t('auth.finishInBrowser')}</p>
        ) : (
          <p>
            {t('auth.dontHaveAccount')}{' '}
            <button
              type="button"
              disabled={isBusy}
              onClick={() => {
                lightHaptic();
                // The callback is only passed on: registration reports there, not through
                // `onSignedIn`.
                void screen.navigator.push(<RegisterScreen onRegistered={onRegistered} />, slideInRoute);
              }}
            >
              {t('auth.signUp')}
            </button>
          </p>
        )}
      </Entering>
    </AuthPage>
  );
}
