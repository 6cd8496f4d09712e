import styles from './spinner.module.css';

/** A spinner in the current text colour. It also turns when motion is reduced. */
export const Spinner = ({
  size = 24,
  stroke = 2.5,
  colour,
  label,
}: {
  size?: number;
  stroke?: number;
  colour?: string | undefined;
  /** The accessible name, for when no text next to it describes the work. */
  label?: string | undefined;
}) => {
  const radius = (size - stroke) / 2;
  const length = 2 * Math.PI * radius;
  return (
    <svg
      className={styles.spinner}
      viewBox={`0 0 ${size} ${size}`}
      style={{ width: size, height: size, color: colour }}
      data-moves
      role={label ? 'status' : undefined}
      aria-label={label}
      aria-hidden={!label}
    >
      <circle
        cx={size / 2}
        cy={size / 2}
        r={radius}
        strokeWidth={stroke}
        strokeDasharray={`${length * 0.7} ${length}`}
      />
    </svg>
  );
};
