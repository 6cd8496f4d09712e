import { useFormats } from '#kit/theme/formats.ts';
import styles from './calendar_day_cell.module.css';

interface CalendarDayCellProps {
  /** Local midnight. */
  date: number;
  inMonth: boolean;
  isToday: boolean;
  isSelected: boolean;
  /** One colour per event of the day. The first three distinct ones become dots. */
  dotColours: readonly string[];
  /** Greys the number and the dots. */
  isPast?: boolean;
  large?: boolean;
  onTap: () => void;
}

/** The dot colours of the calendar's event kinds. */
export const EVENT_DOT_COLOURS = {
  match: '#00d9ff',
  movieRelease: '#7b73ff',
  seriesEpisode: '#ff6b9d',
  starAppearance: '#ffd166',
  custom: '#6e7397',
};

/** One day of a month calendar. */
export function CalendarDayCell({
  date,
  inMonth,
  isToday,
  isSelected,
  dotColours,
  isPast = false,
  large = false,
  onTap,
}: CalendarDayCellProps) {
  const { formatDateLocalized } = useFormats();
  const dots = inMonth ? [...new Set(dotColours)].slice(0, 3) : [];
  const tone = !inMonth ? 'outside' : dots.length > 0 && !isPast ? 'busy' : isPast ? 'past' : undefined;
  return (
    <button
      type="button"
      className={styles.cell}
      data-large={large || undefined}
      data-tone={tone}
      aria-label={formatDateLocalized('EEEE d MMMM', new Date(date))}
      aria-current={isToday ? 'date' : undefined}
      aria-pressed={isSelected}
      onClick={onTap}
    >
      <span className={styles.bubble}>{new Date(date).getDate()}</span>
      <span className={styles.dots}>
        {dots.map((colour) => (
          <i key={colour} style={{ background: isPast ? '#6e739799' : colour }} />
        ))}
      </span>
    </button>
  );
}
