/*
 * Shows the current layout metrics as a list of names and values for the gallery.
 */
import type { Examples } from '../gallery/examples.ts';
import styles from './examples.module.css';
import { useLayoutMetrics } from './layout_metrics.ts';

function Metrics() {
  // The fields of `posterGrid` are spread into the same list, because values that are objects or
  // functions are left out.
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

export default { useLayoutMetrics: Metrics } satisfies Examples;
