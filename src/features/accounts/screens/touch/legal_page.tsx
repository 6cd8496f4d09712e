import { useTranslation } from 'react-i18next';
import { CommunityLinkRow } from '#features/settings';
import { useScreen } from '#kit/screen_context.ts';
import { useAccounts } from '../../accounts_services.ts';
import { type LegalDocument, openLegalDocument } from './legal_documents.tsx';

export function LegalPage() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { platform, environment, appLanguage } = useAccounts();
  const open = (name: LegalDocument) =>
    void openLegalDocument(screen, { platform, environment, appLanguage }, name);
  return (
    <div>
      <CommunityLinkRow
        icon="privacyPolicy"
        accent="#8b5cf6"
        title={t('legal.privacyPolicy')}
        detail={t('legal.privacyPolicySubtitle')}
        onTap={() => open('privacy')}
      />
      <CommunityLinkRow
        icon="legal"
        accent="#22c55e"
        title={t('legal.termsOfUse')}
        detail={t('legal.termsOfUseSubtitle')}
        onTap={() => open('terms')}
      />
    </div>
  );
}
