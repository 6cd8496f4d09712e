import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { normalizePartnerCode } from '#core/auth/partner_codes.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { DialogForm } from './form/dialog_form.tsx';
import { SUCCEEDED } from './form/snack_bar_looks.ts';

export function PartnerCodeDialog() {
  const { t } = useTranslation();
  const { partnerCodes } = useAccounts();
  const screen = useScreen();
  const { close } = useRoute();
  const [code, setCode] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const claim = async () => {
    if (isBusy) return;
    if (!normalizePartnerCode(code)) return setError(t('auth.partnerCodeInvalid'));
    setIsBusy(true);
    setError(null);
    try {
      const claimed = await partnerCodes.claim(code, 'settings');
      if (!screen.isMounted()) return;
      if (claimed) {
        showSnackBar(screen, t('auth.partnerCodeApplied'), SUCCEEDED);
        return close();
      }
      setError(t('auth.partnerCodeInvalid'));
    } catch (failure) {
      ignoreExpectedFailure(failure);
      setError(t('errors.connectionRetry'));
    }
    setIsBusy(false);
  };
  return (
    <DialogCard glyph="share" title={t('auth.partnerCodeTitle')} text={t('auth.partnerCodeSettingsSubtitle')}>
      <DialogForm error={error} onEdit={() => setError(null)} onSubmit={() => void claim()}>
        <FormTextField
          value={code}
          onChange={setCode}
          label={t('auth.partnerCodeTitle')}
          hint={t('auth.partnerCodeHint')}
          type="code"
          action="done"
          disabled={isBusy}
        />
      </DialogForm>
      <DialogButtons>
        <DialogButton kind="cancel" label={t('common.cancel')} isEnabled={!isBusy} onPress={() => close()} />
        <DialogButton
          kind="confirm"
          label={t('auth.partnerCodeApply')}
          isBusy={isBusy}
          onPress={() => void claim()}
        />
      </DialogButtons>
    </DialogCard>
  );
}
