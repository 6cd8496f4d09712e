/*
 * Collects an e-mail address and a password from a guest and hands them to the caller that pushed
 * the dialog; it sends no request itself. Submitting the form and pressing the confirm button run
 * the same check, which either refuses with a message or closes the route with the login.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormPasswordField, FormTextField } from '#kit/input/form_text_field.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import { SHORTEST_PASSWORD } from '../../services/new_password.ts';
import { useAccountForm } from '../use_account_form.ts';
import { DialogForm } from './form/dialog_form.tsx';

export interface GuestLogin {
  email: string;
  password: string;
}

/** Closes with a `GuestLogin`, or with nothing. */
export function GuestEmailDialog() {
  const { t } = useTranslation();
  const { close } = useRoute();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const form = useAccountForm();
  const create = () => {
    const address = email.trim();
    // A rough check only: "ada@example" is refused for its missing dot, but the positions of the
    // two characters are not looked at.
    if (!address.includes('@') || !address.includes('.')) return form.refuse(t('auth.enterValidEmail'));
    if (password.length < SHORTEST_PASSWORD) return form.refuse(t('auth.guestPasswordTooShort'));
    // The address goes out trimmed and the password exactly as typed, because spaces count as part
    // of a password.
    close({ email: address, password } satisfies GuestLogin);
  };
  return (
    <DialogCard glyph="email" title={t('auth.guestWithEmail')}>
      <DialogForm form={form} onSubmit={create}>
        <FormTextField
          value={email}
          onChange={setEmail}
          hint={t('auth.email')}
          type="email"
          autoComplete="username"
          action="next"
        />
        <FormPasswordField
          value={password}
          onChange={setPassword}
          hint={t('auth.password')}
          autoComplete="new-password"
          action="done"
        />
      </DialogForm>
      <DialogButtons>
        <DialogButton kind="cancel" label={t('common.cancel')} onPress={() => close()} />
        <DialogButton kind="confirm" label={t('auth.guestCreate')} onPress={create} />
      </DialogButtons>
    </DialogCard>
  );
}
