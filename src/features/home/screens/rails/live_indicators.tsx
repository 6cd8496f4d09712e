import { useTranslation } from 'react-i18next';
import { useIsInView } from '../use_is_in_view.ts';
import styles from './live_rails.module.css';

// Both pulse for a while whenever they come into view. An endless pulse would keep
// an idle home drawing frames.

export function PulsingLiveDot() {
  const { ref, isInView } = useIsInView();
  return <i ref={ref} className={styles.dot} data-pulses={isInView || undefined} aria-hidden />;
}

export function LivePulseBadge() {
  const { t } = useTranslation();
  const { ref, isInView } = useIsInView();
  return (
    <span ref={ref} className={styles.liveBadge} data-pulses={isInView || undefined}>
      {t('explorer.liveLabel')}
    </span>
  );
}
