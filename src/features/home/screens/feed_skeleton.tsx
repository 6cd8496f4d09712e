import { useTranslation } from 'react-i18next';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { ShelfSkeleton } from '#kit/skeletons/skeletons.tsx';
import styles from './home_screen.module.css';

/** The outline of a hero and two rails, shown while there is no feed yet. */
export function FeedSkeleton() {
  const { t } = useTranslation();
  const posterWidth = useLayoutMetrics().isWideLayout ? 150 : 120;
  return (
    <div className={styles.skeleton} role="status" aria-label={t('common.loading')}>
      <ShimmerBox height="min(56vh, 520px)" radius={20} />
      {[180, 140].map((titleWidth) => (
        <div key={titleWidth}>
          <ShimmerBox width={titleWidth} height={20} style={{ marginBottom: 12 }} />
          <ShelfSkeleton count={10} width={posterWidth} height={1.5 * posterWidth} />
        </div>
      ))}
    </div>
  );
}
