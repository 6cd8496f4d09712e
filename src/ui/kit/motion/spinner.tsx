import styles from './spinner.module.css';

/** A ring that turns while something runs, in the colour of the text around it. It turns with reduced motion, too. */
export const Spinner = ({
  size = 24,
  stroke = 2.5,
  colour,
  label,
}: {
  size?: number;
  stroke?: number;
  colour?: string | undefined;
  /** Read out, where no text beside it says what runs. */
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
