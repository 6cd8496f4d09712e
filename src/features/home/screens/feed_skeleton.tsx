import { useTranslation } from 'react-i18next';
import { useDiscoveryLayout, useHeroPosterSize } from '#features/posters';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { ShelfSkeleton } from '#kit/skeletons/skeletons.tsx';
import hero from './hero/hero.module.css';
import styles from './home_screen.module.css';
import { PageDots } from './rails/page_dots.tsx';

/** The outline of a hero, as high as that, and of two rails, shown while there is no feed yet. */
export function FeedSkeleton() {
  const { t } = useTranslation();
  const isTouch = useDiscoveryLayout() !== 'tv';
  const scale = useTvScaleFactor();
  const posterWidth = (useLayoutMetrics().isWideLayout ? 150 : 120) * scale;
  return (
    <>
      <div className={styles.hero} role="status" aria-label={t('common.loading')}>
        <HeroOutline />
        {isTouch && <PageDots labels={['', '', '']} current={0} />}
      </div>
      <div className={styles.skeleton} aria-hidden>
        {[180, 140].map((titleWidth) => (
          <div key={titleWidth}>
            <ShimmerBox width={titleWidth} height={20} style={{ marginBottom: 12 }} />
            <ShelfSkeleton count={10} width={posterWidth} height={1.5 * posterWidth} />
          </div>
        ))}
      </div>
    </>
  );
}

function HeroOutline() {
  const layout = useDiscoveryLayout();
  const { isCompactWidth } = useLayoutMetrics();
  const poster = useHeroPosterSize();
  if (layout === 'tv' || !isCompactWidth)
    return (
      <div className={layout === 'tv' ? hero.tv : hero.wide}>
        <div className={hero.text}>
          <ShimmerBox width="70%" height="3em" />
          <ShimmerBox width="45%" height="1.2em" />
          <ShimmerBox width="11em" height={52} radius={16} />
        </div>
      </div>
    );
  return (
    <div className={hero.phone}>
      <ShimmerBox {...poster} radius={14} />
      <p className={hero.meta}>{'\u00a0'}</p>
      <div className={hero.buttons}>
        <ShimmerBox height={52} radius={16} />
      </div>
    </div>
  );
}
