import { useDrag } from '@use-gesture/react';
import { useTranslation } from 'react-i18next';
import { startOfDay, startOfMonth } from '#core/days.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { monthGridDays } from '../data/days.ts';
import { CalendarDayCell } from './calendar_day_cell.tsx';
import styles from './month_calendar.module.css';

const SWIPE_PIXELS_PER_MS = 0.2;

interface MonthCalendarProps {
  /** Local midnight of the month's first day. */
  month: number;
  selectedDay: number;
  /** One colour for each event of a day, by local midnight. */
  dotColours: ReadonlyMap<number, readonly string[]>;
  /** Has to show the month of that day, too. */
  onDaySelected: (day: number) => void;
  onMonthChanged: (month: number) => void;
  large?: boolean;
  /** Greys the days before today. */
  greysPast?: boolean;
}

/** A month with a dot for each kind of event. A swipe turns it, and its name leads back to today. */
export function MonthCalendar({
  month,
  selectedDay,
  dotColours,
  onDaySelected,
  onMonthChanged,
  large = false,
  greysPast = false,
}: MonthCalendarProps) {
  const { t, i18n } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const today = startOfDay(Date.now());
  const days = monthGridDays(month);
  const turn = (months: number) => {
    selectionHaptic();
    onMonthChanged(startOfMonth(month, months));
  };
  const select = (day: number) => {
    selectionHaptic();
    onDaySelected(day);
  };
  const bindSwipe = useDrag(
    ({ last, tap, velocity: [speed], movement: [moved] }) => {
      if (last && !tap && speed > SWIPE_PIXELS_PER_MS) turn(moved < 0 === (i18n.dir() === 'ltr') ? 1 : -1);
    },
    { axis: 'x', filterTaps: true, pointer: { capture: false, keys: false } },
  );
  return (
    <div className={styles.month} {...(bindSwipe() as object)}>
      <header>
        <IconButton glyph="back" label={t('nextUpScreen.previousMonth')} onPress={() => turn(-1)} />
        <button type="button" onClick={() => month !== startOfMonth(today) && select(today)}>
          <span key={month}>{formatDateLocalized('MMMM yyyy', new Date(month))}</span>
        </button>
        <IconButton glyph="forward" label={t('nextUpScreen.nextMonth')} onPress={() => turn(1)} />
      </header>
      <div className={styles.grid}>
        {days.slice(0, 7).map((day) => (
          <small key={day} aria-hidden>
            {/* Arabic weekdays all begin with the same article, so three letters would not tell them
                apart. */}
            {formatDateLocalized(i18n.dir() === 'rtl' ? 'EEEEE' : 'E', new Date(day)).slice(0, 3)}
          </small>
        ))}
        {days.map((day) => (
          <CalendarDayCell
            key={day}
            date={day}
            inMonth={startOfMonth(day) === month}
            isToday={day === today}
            isSelected={day === selectedDay}
            isPast={greysPast && day < today}
            dotColours={dotColours.get(day) ?? []}
            large={large}
            onTap={() => select(day)}
          />
        ))}
      </div>
    </div>
  );
}
