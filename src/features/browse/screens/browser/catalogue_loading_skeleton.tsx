import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import styles from './catalogue_loading_skeleton.module.css';

const Block = ({ size: [width, height], radius }: { size: [number, number]; radius: number }) => (
  <ShimmerBox
    width={tvScaled(width)}
    height={tvScaled(height)}
    radius={tvScaled(radius)}
    style={{ flex: 'none' }}
  />
);

/** Stands in for a hero and four rails while the films or the series load. */
export function CatalogueLoadingSkeleton() {
  const { isTvDevice } = useKit().device;
  const { pageEdgePadding, responsiveValue } = useLayoutMetrics();
  const cardCount = responsiveValue(4, 8, 13);
  return (
    <div className={styles.skeleton} style={{ paddingInline: tvScaled(pageEdgePadding) }} aria-busy>
      <div className={styles.hero} style={{ height: tvScaled(isTvDevice ? 360 : 420) }}>
        <div className={styles.line}>
          <Block size={[56, 24]} radius={10} />
          <Block size={[40, 24]} radius={10} />
        </div>
        <Block size={[200, 26]} radius={6} />
        <Block size={[130, 22]} radius={6} />
        <Block size={[120, 40]} radius={14} />
      </div>
      <div className={`${styles.line} ${styles.dots}`}>
        {[28, 8, 8, 8, 8].map((width, index) => (
          <Block key={index} size={[width, 4]} radius={2} />
        ))}
      </div>
      {[0, 1, 2, 3].map((row) => (
        <div key={row} className={styles.row}>
          <header>
            <Block size={[150, 22]} radius={6} />
            <Block size={[72, 28]} radius={20} />
          </header>
          <div className={styles.line}>
            {Array.from({ length: cardCount }, (_, card) => (
              <div key={card} className={styles.card}>
                <Block size={[140, 210]} radius={14} />
                <Block size={[100, 12]} radius={4} />
              </div>
            ))}
          </div>
        </div>
      ))}
    </div>
  );
}
