import styles from './page_dots.module.css';

interface PageDotsProps {
  /** The name of each page. */
  labels: readonly string[];
  current: number;
  colour?: string;
  /** Tab reaches the cards themselves, so the dots would only be in its way. */
  areCardsStops?: boolean;
  /** Without it the dots are only a picture. */
  onSelect?: ((index: number) => void) | undefined;
}

export function PageDots({
  labels,
  current,
  colour = 'var(--accent-colour)',
  areCardsStops = false,
  onSelect,
}: PageDotsProps) {
  if (labels.length < 2) return null;
  return (
    <div className={styles.dots} style={{ color: colour }} aria-hidden={!onSelect}>
      {labels.map((label, index) =>
        onSelect ? (
          <button
            key={index}
            type="button"
            tabIndex={areCardsStops ? -1 : undefined}
            aria-label={label}
            aria-current={index === current}
            onClick={() => onSelect(index)}
          />
        ) : (
          <span key={index} aria-current={index === current} />
        ),
      )}
    </div>
  );
}
