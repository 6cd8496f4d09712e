/*
 * Lists the privacy policy and the terms of use as two rows, and pressing a row opens the document
 * on the web site or in a dialog.
 */
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { type LegalDocument, openLegalDocument } from './legal_documents.tsx';

export function LegalPage() {
  const { t } = useTranslation();
  const screen = useScreen();
  const services = useAccounts();
  // The screen is passed along because the fallback dialog is pushed on its navigator. The promise
  // is dropped on purpose, as the page has nothing to do afterwards.
  const open = (name: LegalDocument) => void openLegalDocument(screen, services, name);
  return (
    <RowPage>
      <RowGroup>
        <OptionRow
          icon="privacyPolicy"
          iconColour="#8b5cf6"
          label={t('legal.privacyPolicy')}
          detail={t('legal.privacyPolicySubtitle')}
          chevron
          onPress={() => open('privacy')}
        />
        <OptionRow
          icon="legal"
          iconColour="#22c55e"
          label={t('legal.termsOfUse')}
          detail={t('legal.termsOfUseSubtitle')}
          chevron
          onPress={() => open('terms')}
        />
      </RowGroup>
    </RowPage>
  );
}
