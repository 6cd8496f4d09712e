import { useTranslation } from 'react-i18next';
import { startOfDay, startOfMonth, startOfWeek } from '#core/days.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { CalendarDayCell } from '../../cards/calendar_day_cell.tsx';
import { capitalizeFirst } from '../../data/sports_names.ts';
import styles from './agenda_month_calendar.module.css';
import { AgendaLegend, DOT_COLOURS } from './agenda_parts.tsx';
import type { AgendaDot } from './wide_agenda.ts';

/** All days are local midnights, and a month is its first day. */
interface AgendaMonthCalendarProps {
  month: number;
  selectedDay: number;
  today: number;
  markers: ReadonlyMap<number, readonly AgendaDot[]>;
  onDaySelected: (day: number) => void;
  onMonthChanged: (month: number) => void;
}

export function AgendaMonthCalendar({
  month,
  selectedDay,
  today,
  markers,
  onDaySelected,
  onMonthChanged,
}: AgendaMonthCalendarProps) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const days = Array.from({ length: 42 }, (_, at) => startOfDay(startOfWeek(month), at));
  return (
    <section className={styles.calendar}>
      <header>
        <h2>{capitalizeFirst(formatDateLocalized('MMMM y', new Date(month)))}</h2>
        <IconButton
          glyph="chevronLeft"
          label={t('discovery.agenda.previousMonth')}
          onPress={() => onMonthChanged(startOfMonth(month, -1))}
        />
        <IconButton
          glyph="chevronRight"
          label={t('discovery.agenda.nextMonth')}
          onPress={() => onMonthChanged(startOfMonth(month, 1))}
        />
      </header>
      <div className={styles.grid}>
        {days.slice(0, 7).map((day) => (
          <small key={day} aria-hidden>
            {formatDateLocalized('EEEEE', new Date(day))}
          </small>
        ))}
        {days.map((day) => (
          <CalendarDayCell
            key={day}
            date={day}
            inMonth={startOfMonth(day) === month}
            isToday={day === today}
            isSelected={day === selectedDay}
            isPast={day < today}
            dotColours={markers.get(day)?.map((dot) => DOT_COLOURS[dot]) ?? []}
            onTap={() => onDaySelected(day)}
          />
        ))}
      </div>
      <AgendaLegend />
    </section>
  );
}
