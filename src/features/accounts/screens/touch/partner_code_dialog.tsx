/*
 * Lets a signed-in user redeem a partner code from the settings. The form and the confirm button
 * both go through `claim`, which closes the dialog only after the code has been accepted. While a
 * request is running, the field and the cancel button are disabled, so the dialog cannot be
 * cancelled halfway.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { normalizePartnerCode } from '#core/auth/partner_codes.ts';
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

export function PartnerCodeDialog() {
  const { t } = useTranslation();
  const { partnerCodes } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  const [code, setCode] = useState('');
  const form = useAccountForm();

  const claim = async () => {
    const invalid = t('auth.partnerCodeInvalid');
    // The code has to normalise before it is worth a request. An empty field fails that test too,
    // as far as `normalizePartnerCode` returns nothing for it.
    const isClaimed = await form.submit({
      fault: normalizePartnerCode(code) ? null : invalid,
      // A code that the service turns down gets the same text as a malformed one. The separate
      // `failure` text speaks of the connection instead.
      send: async () => ((await partnerCodes.claim(code, 'settings')) ? null : invalid),
      failure: t('errors.connectionRetry'),
    });
    // The dialog stays open with the typed code, so that it can be corrected.
    if (!isClaimed) return;
    showSnackBar(screen, t('auth.partnerCodeApplied'), SUCCEEDED);
    close();
  };
  return (
    <DialogCard glyph="share" title={t('auth.partnerCodeTitle')} text={t('auth.partnerCodeSettingsSubtitle')}>
      <DialogForm form={form} onSubmit={() => void claim()}>
        <FormTextField
          value={code}
          onChange={setCode}
          label={t('auth.partnerCodeTitle')}
          hint={t('auth.partnerCodeHint')}
          type="code"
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
          label={t('auth.partnerCodeApply')}
          isBusy={form.isBusy}
          onPress={() => void claim()}
        />
      </DialogButtons>
    </DialogCard>
  );
}
