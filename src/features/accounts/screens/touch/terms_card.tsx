/*
 * Shows the checkbox for accepting the terms, with links to the two legal documents inside its
 * label. The card keeps no state: the parent passes the accepted flag in and receives each change,
 * so the tick moves only when the parent stores the new value.
 */
import { useTranslation } from 'react-i18next';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useAccounts } from '../../accounts_services.ts';
import { openLegalDocument } from './legal_documents.tsx';
import styles from './terms_card.module.css';

export function TermsCard({
  isAccepted,
  onChange,
}: {
  isAccepted: boolean;
  onChange: (isAccepted: boolean) => void;
}) {
  const { t } = useTranslation();
  const services = useAccounts();
  const screen = useScreen();
  // These are buttons inside a label. Browsers do not pass a click on interactive content on to
  // the labelled checkbox, so opening a document leaves the tick as it is. The explicit type keeps
  // a click from submitting a surrounding form.
  const link = (name: 'terms' | 'privacy', label: string) => (
    <button
      type="button"
      onClick={() => {
        lightHaptic();
        void openLegalDocument(screen, services, name);
      }}
    >
      {label}
    </button>
  );
  return (
    <section className={styles.card}>
      <h2>{t('terms.title')}</h2>
      <label>
        <input
          type="checkbox"
          checked={isAccepted}
          onChange={({ target }) => {
            lightHaptic();
            onChange(target.checked);
          }}
        />
        <i>
          <AppIcon glyph="check" size={16} />
        </i>
        <span>
          {t('registerScreen.iAcceptThe')}
          {link('terms', t('registerScreen.termsOfService'))}
          <span className={styles.together}>
            {t('registerScreen.and')}
            {link('privacy', t('registerScreen.privacyPolicy'))}
          </span>
        </span>
      </label>
    </section>
  );
}
