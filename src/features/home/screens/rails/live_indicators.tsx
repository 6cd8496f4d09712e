import { useIsInView } from '../use_is_in_view.ts';
import styles from './live_rails.module.css';

/** It pulses for a while whenever it comes into view. An endless pulse would keep an idle home drawing frames. */
export function PulsingLiveDot() {
  const { ref, isInView } = useIsInView();
  return <i ref={ref} className={styles.dot} data-pulses={isInView || undefined} aria-hidden />;
}
