/*
 * Registers a new account on a television, either in a form used with the remote or by a QR code
 * that hands the task to a phone. The page has two states, told apart by the address a
 * confirmation was mailed to: without one it shows the form and perhaps the phone panel, with one
 * it shows only the request to check the mail. The form validates locally, sends through the
 * shared account form and reports that address upwards, which switches the state. Focus moves from
 * field to field through focus nodes as each one is submitted.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { LabeledPasswordInput } from '#kit/input/labeled_password_input.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';
import { TvPrimaryButton, TvSecondaryButton } from '#kit/input/tv_form_buttons.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useBackInterceptor, useRoute } from '#kit/navigation/route_context.ts';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvQrTile } from '#kit/tv_dialogs/tv_qr_tile.tsx';
import { useAccounts } from '../../accounts_services.ts';
import { SHORTEST_PASSWORD } from '../../services/new_password.ts';
import { type LegalDocument, openLegalDocument } from '../touch/legal_documents.tsx';
import { useAccountForm } from '../use_account_form.ts';
import styles from './tv_register_screen.module.css';
import { TvSteps } from './tv_steps.tsx';

/**
 * Registration with the remote or on a phone. The sign-in page below closes this one once there is a session.
 */
export function TvRegisterScreen() {
  // Null stands for the form. Once an address is set nothing here resets it, so the way back to
  // the form is to open the page anew.
  const [mailedTo, setMailedTo] = useState<string | null>(null);
  // Without a web site address there is nothing to encode in the QR code, so the phone panel is
  // left out.
  const { environment } = useAccounts();
  return (
    <main className={styles.page}>
      {mailedTo === null ? (
        <>
          <RegisterForm onMailed={setMailedTo} />
          {environment.webSiteUrl && <RegisterOnPhone webSiteUrl={environment.webSiteUrl} />}
        </>
      ) : (
        <ConfirmEmail email={mailedTo} />
      )}
    </main>
  );
}

function RegisterForm({ onMailed }: { onMailed: (email: string) => void }) {
  const { t } = useTranslation();
  const { auth, device } = useAccounts();
  const { close } = useRoute();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [nickname, setNickname] = useState('');
  // Reported by the button of the first password field and passed to the second, so both are shown
  // or hidden together.
  const [isShown, setIsShown] = useState(false);
  const [isAccepted, setIsAccepted] = useState(false);
  const form = useAccountForm();
  // The nodes follow the order on the page: password, confirmation, nickname, terms. The e-mail
  // field needs none, since it takes the focus by itself and nothing sends the viewer back to it.
  const [first, second, third, terms] = [useFocusNode(), useFocusNode(), useFocusNode(), useFocusNode()];
  // Keeps the back key from closing the page while a registration is under way, in step with the
  // back button below, which loses its handler then. An accepted registration leaves the form
  // busy, so this lasts until the form is gone.
  useBackInterceptor(() => true, form.isBusy);

  // Wraps a state setter so that editing a field also removes the message about the earlier input.
  const edit = (set: (text: string) => void) => (text: string) => {
    set(text);
    form.clearMessage();
  };
  // Returns the first fault in the order of the fields, or null when the form may be sent, so the
  // viewer corrects one thing at a time.
  const faultOf = () => {
    // Only a rough test: 'name' is refused, while 'name@' passes and is left to the service.
    if (!email.includes('@')) return t('validation.invalidEmail');
    // Seven characters are refused and eight pass. Nothing is trimmed, so spaces count.
    if (password.length < SHORTEST_PASSWORD) return t('validation.passwordTooShort');
    if (password !== confirmation) return t('validation.passwordsNotMatch');
    // A nickname made of spaces alone counts as missing.
    if (!nickname.trim()) return t('auth.register.nicknameRequired');
    return isAccepted ? null : t('terms.mustAccept');
  };
  // The checks run again on each press, so they see the input of the latest render.
  const register = () =>
    form.submit({
      fault: faultOf(),
      async send() {
        const result = await auth.register(email, password, nickname);
        // The text from the service is preferred, as it can name the reason; the general one fills
        // in when there is none.
        if (!result.success) return result.errorMessage ?? t('errors.registrationFailed');
        // Setting the address replaces this form with the confirmation page. Without this need the
        // form simply stays, busy, until the page is closed from below. The address is trimmed
        // because it is shown in a sentence.
        if (result.needsEmailConfirmation) onMailed(email.trim());
        // Null tells submit that the registration was accepted.
        return null;
      },
      failure: t('auth.serverConnectionError'),
    });
  return (
    <section className={styles.card}>
      <h1>{t('auth.register.title')}</h1>
      <p className={styles.subtitle}>
        {t(device.hasOwnAccounts ? 'auth.accountHere' : 'auth.register.subtitle')}
      </p>
      <div className={styles.fields}>
        <LabeledTextInput
          value={email}
          onChange={edit(setEmail)}
          label={t('auth.email')}
          leadingIcon="email"
          keyboardType="email"
          keyboardAction="next"
          onSubmitted={() => first.requestFocus()}
          autofocus
        />
        <LabeledPasswordInput
          value={password}
          onChange={edit(setPassword)}
          label={t('auth.password')}
          focusNode={first}
          keyboardAction="next"
          onSubmitted={() => second.requestFocus()}
          onShownChange={setIsShown}
        />
        <LabeledPasswordInput
          value={confirmation}
          onChange={edit(setConfirmation)}
          label={t('auth.confirmPasswordRequired')}
          focusNode={second}
          keyboardAction="next"
          onSubmitted={() => third.requestFocus()}
          isShown={isShown}
        />
        <LabeledTextInput
          value={nickname}
          onChange={edit(setNickname)}
          label={t('auth.register.nickname')}
          focusNode={third}
          leadingIcon="person"
          keyboardAction="done"
          onSubmitted={() => terms.requestFocus()}
        />
      </div>
      <TvFocusable
        focusNode={terms}
        onActivate={() => {
          // The message may be the very one asking for this tick, so it goes as soon as the choice
          // changes.
          setIsAccepted(!isAccepted);
          form.clearMessage();
        }}
      >
        {(focused) => (
          <span className={styles.terms} data-focused={focused || undefined}>
            <i data-checked={isAccepted || undefined}>
              {isAccepted && <AppIcon glyph="check" size={tvScaled(18)} />}
            </i>
            {t('auth.register.termsAccept')}
          </span>
        )}
      </TvFocusable>
      <div className={styles.documents} data-focus-row>
        <DocumentLink name="terms" label={t('legal.termsOfUse')} />
        {'·'}
        <DocumentLink name="privacy" label={t('legal.privacyPolicy')} />
      </div>
      {form.message && <ErrorBox text={form.message.text} />}
      <div className={styles.buttons} data-focus-row="last">
        <TvSecondaryButton label={t('common.back')} onPressed={form.isBusy ? undefined : () => close()} />
        <TvPrimaryButton
          label={t('auth.createMyAccount')}
          busy={form.isBusy}
          onPressed={() => void register()}
        />
      </div>
    </section>
  );
}

function DocumentLink({ name, label }: { name: LegalDocument; label: string }) {
  // The environment is left out on purpose: the one built below, without a web site address, takes
  // its place.
  const { platform, appLanguage } = useAccounts();
  const screen = useScreen();
  // Televisions have no usable browser, so the documents open inside the application.
  const environment = { webSiteUrl: null };
  return (
    <TvFocusable
      onActivate={() => void openLegalDocument(screen, { platform, environment, appLanguage }, name)}
    >
      {(focused) => (
        <span className={styles.link} data-focused={focused || undefined}>
          {label}
        </span>
      )}
    </TvFocusable>
  );
}

/**
 * Slashes at the end of the address are dropped before the path is added, so one ending in '//'
 * still yields a single slash before 'install'. The button below closes the whole registration
 * page, not just this panel.
 */
function RegisterOnPhone({ webSiteUrl }: { webSiteUrl: string }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <aside className={styles.phone}>
      <h2>{t('auth.register.phoneTitle')}</h2>
      <TvQrTile text={`${webSiteUrl.replace(/\/+$/, '')}/install?from=tv`} size={150} />
      <TvSteps
        steps={[t('auth.register.phoneStep1'), t('auth.register.phoneStep2'), t('auth.register.phoneStep3')]}
      />
      <TvSecondaryButton label={t('auth.register.phoneDone')} onPressed={() => close()} />
    </aside>
  );
}

/**
 * Reached only when the service asks for a confirmed address. There is no session yet, so the
 * button leads back to the sign-in page, where the viewer continues after confirming.
 */
function ConfirmEmail({ email }: { email: string }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <section className={styles.confirm}>
      <AppIcon glyph="email" size={tvScaled(72)} colour="var(--accent-colour)" />
      <h1>{t('registerScreen.checkYourEmail')}</h1>
      <p>{t('auth.register.confirmEmailBody', { email })}</p>
      <TvPrimaryButton label={t('registerScreen.backToLogin')} onPressed={() => close()} autofocus />
    </section>
  );
}
