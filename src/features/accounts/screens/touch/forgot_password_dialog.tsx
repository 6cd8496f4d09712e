/*
 * Asks for an e-mail address and requests a reset link for it. `send` checks the address, submits
 * the request through the account form and, only on success, shows a snack bar and closes the
 * dialog. Where the environment names a page for mails, the text changes and that page is opened
 * too.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { useAccountForm } from '../use_account_form.ts';
import { DialogForm } from './form/dialog_form.tsx';
import { SUCCEEDED } from './form/snack_bar_looks.ts';

/** Requests an e-mail with a link for choosing a new password. */
export function ForgotPasswordDialog() {
  const { t } = useTranslation();
  const { auth, environment, platform } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  const [email, setEmail] = useState('');
  const form = useAccountForm();

  const send = async () => {
    // The trimmed address is used for the check, the request and the confirmation alike, so " a@b
    // " is sent and shown as "a@b".
    const address = email.trim();
    const failure = t('auth.resetPasswordError');
    const isSent = await form.submit({
      fault: address.includes('@') ? null : t('auth.enterValidEmail'),
      // A falsy result becomes the error message and null stands for success.
      send: async () => ((await auth.resetPassword(address)) ? null : failure),
      failure,
    });
    // A rejected address or a failed request leaves the dialog open with the typed text.
    if (!isSent) return;
    const { mailsUrl } = environment;
    // Without a page for mails the text has two lines: the address the link went to, and the
    // advice to look among the spam.
    const text = mailsUrl
      ? t('auth.resetEmailHere')
      : `${t('auth.resetEmailSent', { email: address })}\n${t('auth.checkSpam')}`;
    showSnackBar(screen, text, SUCCEEDED);
    // Without a browser to open, the terminal in which the application runs names the page.
    if (mailsUrl) void platform.device.openOutside(mailsUrl).catch(ignoreExpectedFailure);
    // Does not wait for the page to open, as that promise is deliberately left running.
    close();
  };
  return (
    <DialogCard glyph="lock" title={t('auth.forgotPassword')} text={t('auth.enterEmailForReset')}>
      <DialogForm form={form} onSubmit={() => void send()}>
        <FormTextField
          value={email}
          onChange={setEmail}
          hint={t('auth.email')}
          type="email"
          autoComplete="username"
          action="done"
          disabled={form.isBusy}
        />
      </DialogForm>
      <DialogButtons>
        <DialogButton
          kind="cancel"
          label={t('common.cancel')}
          isEnabled={!form.isBusy}
          onPress={() => close()}
        />
        <DialogButton
          kind="confirm"
          label={t('auth.send')}
          isBusy={form.isBusy}
          onPress={() => void send()}
        />
      </DialogButtons>
    </DialogCard>
  );
}
