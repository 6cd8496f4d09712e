import type { Examples } from '../gallery/examples.ts';
import { ContentWidthLimiter } from './content_width_limiter.tsx';
import styles from './examples.module.css';
import { useLayoutMetrics } from './layout_metrics.ts';
import { LazyGrid } from './lazy_grid.tsx';

function Metrics() {
  const metrics = useLayoutMetrics();
  return (
    <dl className={styles.metrics}>
      {Object.entries({ ...metrics, ...metrics.posterGrid }).map(([name, value]) =>
        ['object', 'function'].includes(typeof value) ? null : (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{`${value}`}</dd>
          </div>
        ),
      )}
    </dl>
  );
}

function Grid() {
  const { posterGrid } = useLayoutMetrics();
  return (
    <div className={styles.grid}>
      <LazyGrid
        columns={posterGrid.columnCount}
        mainSpacing={posterGrid.rowSpacing}
        crossSpacing={posterGrid.columnSpacing}
        aspectRatio={2 / 3}
        itemCount={30_000}
        itemBuilder={(index) => <div className={styles.cell}>{index + 1}</div>}
      />
    </div>
  );
}

const Limited = () => (
  <ContentWidthLimiter>
    <div className={styles.cell}>At most 900 wide from 600 on, and 1400 from 1200 on</div>
  </ContentWidthLimiter>
);

export default { useLayoutMetrics: Metrics, LazyGrid: Grid, ContentWidthLimiter: Limited } satisfies Examples;
