/*
 * Lets a signed-in user choose a new password, typed twice. `save` validates both entries, sends
 * the password through the shared account form and closes the dialog only after success. While the
 * request runs, the fields and the cancel button are disabled.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormPasswordField } from '#kit/input/form_text_field.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import { showToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { validateNewPassword } from '../../services/new_password.ts';
import { useAccountForm } from '../use_account_form.ts';
import { DialogForm } from './form/dialog_form.tsx';
import { PasswordOwner } from './form/password_owner.tsx';

/**
 * Translation keys for the results of `validateNewPassword`. A new kind of fault needs an entry
 * here, or the lookup in `save` no longer type-checks.
 */
const FAULTS = {
  empty: 'account.fillAllFields',
  short: 'account.passwordMinLength',
  different: 'account.passwordsDoNotMatch',
} as const;

export function ChangePasswordDialog() {
  const { t } = useTranslation();
  const { auth } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const form = useAccountForm();

  // Reached from the form's submit event and from the confirm button, which lies outside the form
  // and therefore cannot submit it by itself.
  const save = async () => {
    const fault = validateNewPassword(password, confirmation);
    const failure = t('account.passwordChangeError');
    const isChanged = await form.submit({
      fault: fault && t(FAULTS[fault]),
      // Turns the outcome into what the form expects: null for success, otherwise the message to
      // show. The same text serves as `failure`.
      send: async () => ((await auth.updatePassword(password)) ? null : failure),
      failure,
    });
    // After a fault or a failed request the dialog stays open with both entries kept, so the user
    // can correct them.
    if (!isChanged) return;
    showToast(screen, t('account.passwordChanged'), { kind: 'success', durationMs: 4000 });
    close();
  };
  return (
    <DialogCard glyph="lock" title={t('account.changePassword')} text={t('account.changePasswordSubtitle')}>
      <DialogForm form={form} onSubmit={() => void save()}>
        <PasswordOwner />
        <FormPasswordField
          value={password}
          onChange={setPassword}
          hint={t('account.newPassword')}
          autoComplete="new-password"
          action="next"
          disabled={form.isBusy}
        />
        <FormPasswordField
          value={confirmation}
          onChange={setConfirmation}
          hint={t('account.confirmNewPassword')}
          autoComplete="new-password"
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
          label={t('account.save')}
          isBusy={form.isBusy}
          onPress={() => void save()}
        />
      </DialogButtons>
    </DialogCard>
  );
}
