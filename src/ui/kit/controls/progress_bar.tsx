import styles from './progress_bar.module.css';

/** Shows how much of something is done or used. `value` goes from 0 to 1. */
export const ProgressBar = ({
  value,
  label,
  colour = 'var(--accent-colour)',
  height = 4,
}: {
  value: number;
  label: string;
  colour?: string;
  height?: number;
}) => <progress className={styles.bar} value={value} aria-label={label} style={{ height, color: colour }} />;
