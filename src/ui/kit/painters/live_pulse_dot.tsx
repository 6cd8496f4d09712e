/*
 * Renders an empty element of equal width and height that is hidden from screen readers, so the
 * text beside it has to say what is live.
 */
import styles from './live_pulse_dot.module.css';

/** Marks something as live. */
export const LivePulseDot = ({
  size,
  colour = 'var(--live-colour)',
}: {
  size: number | string;
  colour?: string;
}) => <i className={styles.dot} style={{ width: size, height: size, color: colour }} aria-hidden />;
