import { useTranslation } from 'react-i18next';
import styles from './pulsing_live_badge.module.css';

/** Marks a channel whose programme is on air. */
export function PulsingLiveBadge() {
  const { t } = useTranslation();
  return <span className={styles.badge}>{t('common.live')}</span>;
}
