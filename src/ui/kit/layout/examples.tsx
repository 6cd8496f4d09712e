import type { Examples } from '../gallery/examples.ts';
import { ContentWidthLimiter } from './content_width_limiter.tsx';
import styles from './examples.module.css';
import { useLayoutMetrics } from './layout_metrics.ts';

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

const Limited = () => (
  <ContentWidthLimiter>
    <div className={styles.cell}>At most 900 wide from 600 on, and 1400 from 1200 on</div>
  </ContentWidthLimiter>
);

export default { useLayoutMetrics: Metrics, ContentWidthLimiter: Limited } satisfies Examples;
