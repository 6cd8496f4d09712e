import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './add_failed_feedback_card.module.css';

/** Offers to send feedback after adding a playlist has failed. */
export function AddFailedFeedbackCard({
  isCompact = false,
  onTap,
}: {
  isCompact?: boolean;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  return (
    <button type="button" className={styles.card} data-compact={isCompact || undefined} onClick={onTap}>
      <AppIcon glyph="feedback" size={isCompact ? 20 : 26} colour="var(--warning-colour)" />
      <span>
        {t(isCompact ? 'feedback.addFailed.tvButton' : 'feedback.addFailed.cardTitle')}
        {!isCompact && <small>{t('feedback.addFailed.cardBody')}</small>}
      </span>
      <AppIcon glyph="chevronRight" size={20} colour="var(--secondary-text-colour)" />
    </button>
  );
}
