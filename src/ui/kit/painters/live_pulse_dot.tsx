import styles from './live_pulse_dot.module.css';

/** Says that something is live right now. */
export const LivePulseDot = ({
  size,
  colour = 'var(--live-colour)',
}: {
  size: number | string;
  colour?: string;
}) => <i className={styles.dot} style={{ width: size, height: size, color: colour }} aria-hidden />;
