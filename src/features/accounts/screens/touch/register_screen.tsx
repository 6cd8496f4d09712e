/*
 * Registers an account by e-mail and then takes one of two paths. If the address must be
 * confirmed, a dialog asks the user to check the mail, and this screen closes along with it.
 * Otherwise a welcome is shown for a fixed time, `onRegistered` is called and the navigator is
 * emptied down to its first page. A sign-in event closes the screen as well, but not while the
 * form is busy, so it does not cut the welcome short.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { normalizePartnerCode } from '#core/auth/partner_codes.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { FormPasswordField, FormTextField } from '#kit/input/form_text_field.tsx';
import { heavyHaptic, lightHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { blockingCardRoute } from '#kit/overlays/dialog_frame.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useAccounts } from '../../accounts_services.ts';
import { SHORTEST_PASSWORD } from '../../services/new_password.ts';
import { useAccountForm } from '../use_account_form.ts';
import { AuthPrimaryButton } from './form/auth_buttons.tsx';
import { AuthLanguageStrip } from './form/auth_language_strip.tsx';
import { AuthPage, Entering } from './form/auth_page.tsx';
import { FormMessage } from './form/form_message.tsx';
import { PasswordStrengthMeter } from './form/password_strength_meter.tsx';
import { useShake } from './form/use_shake.ts';
import styles from './register_screen.module.css';
import { AccountCreatedDialog, CheckEmailDialog } from './registration_dialogs.tsx';
import { TermsCard } from './terms_card.tsx';

/**
 * How long the success text stays in the form before the welcome dialog covers it.
 */
const SUCCESS_MS = 1500;
/**
 * How long the welcome dialog stays; it has no button, so this pause alone decides.
 */
const WELCOME_MS = 2500;

/** Registration by e-mail. `onRegistered` is called only if the account needs no confirmation by e-mail. */
export function RegisterScreen({ onRegistered }: { onRegistered: (displayName: string) => void }) {
  const { t } = useTranslation();
  const { auth, device, partnerCodes, session } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  const [username, setUsername] = useState('');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  // Starts with a partner code that was stored earlier, if there is one. The stored value is read
  // on the first render only.
  const [partnerCode, setPartnerCode] = useState(() => partnerCodes.readPending() ?? '');
  const [isAccepted, setIsAccepted] = useState(false);
  const [fields, shake] = useShake<HTMLDivElement>();
  // The account form gets this callback for its refusals; the ref from `useShake` sits on the
  // block of input fields, so those move and the rest of the page does not.
  const form = useAccountForm(() => {
    shake();
    heavyHaptic();
  });
  // The confirmation link signed the user in. The next page is below this one, so this one closes.
  useSignedIn(() => !form.isBusy && close());

  // Returns the text for the first fault found, or null when the form may be sent. The order
  // follows the fields on the page, so the user is led from top to bottom.
  const faultOf = (address: string) => {
    if (!address) return t('validation.emailRequired');
    if (!address.includes('@')) return t('validation.invalidEmail');
    if (password.length < SHORTEST_PASSWORD) return t('validation.passwordTooShort');
    // Compared without trimming, so a trailing space in just one of the two fields is a mismatch.
    if (password !== confirmation) return t('validation.passwordsNotMatch');
    return isAccepted ? null : t('terms.mustAccept');
  };
  const register = () => {
    // The trimmed address is used for the check, the request and the dialog alike. A field of
    // spaces passes the test that enables the button, but is refused here as empty.
    const address = email.trim();
    const failure = t('auth.serverConnectionError');
    return form.submit({
      fault: faultOf(address),
      async send() {
        // Comes before the request, so the code is stored whichever way the registration ends.
        await keepPartnerCode();
        const result = await auth.register(address, password, username);
        // A refusal by the service arrives as a result and not as an exception. Its text becomes
        // the message of the form.
        if (!result.success) return result.errorMessage ?? failure;
        if (result.needsEmailConfirmation) showCheckEmail(address);
        else await welcome(result.message ?? t('auth.accountCreatedSuccess'));
        return null;
      },
      failure,
    });
  };
  // Stores the partner code for later. The code is optional, so an expected failure to save it
  // must not stop the registration.
  const keepPartnerCode = async () => {
    if (!partnerCode.trim()) return;
    // A code that was prefilled and left alone equals the pending one, and is saved without
    // overwriting. Only a different code replaces what is stored.
    const overwrite = normalizePartnerCode(partnerCode) !== partnerCodes.readPending();
    await partnerCodes.savePending(partnerCode, 'signup', { overwrite }).catch(ignoreExpectedFailure);
  };
  // Does not wait for the dialog, so `send` can finish while it is still open. When the dialog
  // closes, this screen closes too, unless the sign-in event has already removed it.
  const showCheckEmail = (address: string) => {
    form.release();
    lightHaptic();
    void screen.navigator
      .push(<CheckEmailDialog email={address} />, blockingCardRoute)
      .then(() => screen.isMounted() && close());
  };
  // Awaited by `send`, so the submission is not over until the welcome has run its course.
  const welcome = async (text: string) => {
    form.confirm(text);
    lightHaptic();
    const user = session.lastUser();
    const displayName = user?.username || (user?.email ?? email).split('@')[0]!;
    await pause(SUCCESS_MS);
    // The screen may have been left during the pause, and then neither the dialog nor
    // `onRegistered` may follow.
    if (!screen.isMounted()) return;
    lightHaptic();
    // Must not be awaited: the dialog closes only when the loop at the end pops it, so waiting for
    // it here would never finish.
    void screen.navigator.push(<AccountCreatedDialog displayName={displayName} />, blockingCardRoute);
    await pause(WELCOME_MS);
    if (!screen.isMounted()) return;
    // Called before the pages are popped, while this screen is still there.
    onRegistered(displayName);
    // Removes the welcome dialog, this screen and whatever else lies above the first page.
    while (screen.navigator.canPop) screen.navigator.pop();
  };

  return (
    <AuthPage
      entryMs={1000}
      onEdit={form.clearMessage}
      onSubmit={() => void register()}
      header={
        <header className={styles.bar}>
          <button
            type="button"
            aria-label={t('common.back')}
            onClick={() => {
              lightHaptic();
              close();
            }}
          >
            <AppIcon glyph="back" />
          </button>
          <AuthLanguageStrip />
        </header>
      }
    >
      <Entering delayMs={0} className={styles.title}>
        <h1>{t('auth.joinKorvello')}</h1>
        <p>{t(device.hasOwnAccounts ? 'auth.accountHere' : 'auth.createAccountSubtitle')}</p>
      </Entering>
      <div ref={fields} className={styles.fields}>
        <Entering delayMs={150}>
          <FormTextField
            value={username}
            onChange={setUsername}
            hint={t('auth.usernameOptional')}
            autoComplete="name"
            action="next"
          />
        </Entering>
        <Entering delayMs={220}>
          <FormTextField
            value={email}
            onChange={setEmail}
            hint={t('auth.emailRequired')}
            type="email"
            autoComplete="username"
            action="next"
          />
        </Entering>
        <Entering delayMs={290}>
          <FormPasswordField
            value={password}
            onChange={setPassword}
            hint={t('auth.passwordRequired')}
            autoComplete="new-password"
            action="next"
          />
          <PasswordStrengthMeter password={password} />
        </Entering>
        <Entering delayMs={360}>
          <FormPasswordField
            value={confirmation}
            onChange={setConfirmation}
            hint={t('auth.confirmPasswordRequired')}
            autoComplete="new-password"
            action="done"
          />
        </Entering>
        <Entering delayMs={405}>
          <FormTextField
            value={partnerCode}
            onChange={setPartnerCode}
            hint={t('auth.partnerCodeOptional')}
            action="next"
          />
        </Entering>
      </div>
      <Entering delayMs={450}>
        <TermsCard isAccepted={isAccepted} onChange={setIsAccepted} />
      </Entering>
      <Entering delayMs={540}>
        <AuthPrimaryButton
          label={t('auth.createMyAccount')}
          isBusy={form.isBusy}
          isEnabled={isAccepted && email !== '' && password !== '' && confirmation !== ''}
        />
      </Entering>
      <FormMessage message={form.message} />
      <Entering delayMs={630} className={styles.signIn}>
        <p>{t('auth.alreadyHaveAccount')}</p>
        <button
          type="button"
          className={styles.signInButton}
          onClick={() => {
            lightHaptic();
            close();
          }}
        >
          <AppIcon glyph="back" size={18} />
          {t('auth.signIn')}
        </button>
      </Entering>
    </AuthPage>
  );
}

/**
 * Calls back on every `signedIn` event for as long as the component is mounted.
 */
function useSignedIn(onSignedIn: () => void) {
  const { session } = useAccounts();
  // An effect event sees the values of the latest render. The subscription can therefore stay in
  // place while the callback still reads the current `form.isBusy`.
  const notify = useEffectEvent(onSignedIn);
  // The arrow function returns what `listen` gives back, and React uses that as the cleanup.
  useEffect(
    () =>
      session.events.listen((event) => {
        if (event === 'signedIn') notify();
      }),
    [session],
  );
}
