import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay } from '#core/days.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { EVENT_DOT_COLOURS } from '../../cards/calendar_day_cell.tsx';
import { MonthCalendar } from '../../cards/month_calendar.tsx';
import { useChosenDay } from '../../cards/use_chosen_day.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { isRelease } from '../../data/calendar/event_state.ts';
import { CardForEvent } from '../cards/card_for_event.tsx';
import { CountryFlagButton } from '../country/country_flag_button.tsx';
import styles from '../next_up.module.css';
import { groupEventsByDay } from '../next_up_list.ts';
import { NextUpFilterBar, NextUpLiveBadge, NextUpSectionHeader } from '../next_up_parts.tsx';
import { NextUpEmptyState } from '../next_up_states.tsx';
import { useEventLabels } from '../use_event_labels.ts';
import type { NextUp } from '../use_next_up.ts';
import { WideList } from './wide_list.tsx';

/** Held by the screen, so that the chosen day survives a failed load. */
export function useMonthMode() {
  const [isOn, setIsOn] = useState(false);
  const chosen = useChosenDay(Date.now());
  const toggle = () => {
    selectionHaptic();
    setIsOn(!isOn);
  };
  return { isOn, toggle, ...chosen };
}

interface LayoutProps {
  nextUp: NextUp;
  monthMode: ReturnType<typeof useMonthMode>;
  isWide: boolean;
}

/** The layouts of phones and of wide windows. */
export function TouchLayout(props: LayoutProps) {
  const { t } = useTranslation();
  const { nextUp, monthMode, isWide } = props;
  return (
    <>
      <header className={styles.header}>
        <div className={styles.heading}>
          <h1>{t('navigation.nextUp')}</h1>
          {isWide && (
            <p>
              {t('nextUpScreen.upcomingEvents')} <NextUpLiveBadge count={nextUp.liveCount} />
            </p>
          )}
        </div>
        <CountryFlagButton onCountryChanged={nextUp.scrollListToTop} />
        <IconButton
          glyph={monthMode.isOn ? 'episodes' : 'calendar'}
          label={t('nextUpScreen.monthView')}
          active={monthMode.isOn}
          onPress={monthMode.toggle}
        />
      </header>
      {!monthMode.isOn && <NextUpFilterBar nextUp={nextUp} />}
      {monthMode.isOn ? <MonthMode {...props} /> : <ListMode {...props} />}
    </>
  );
}

function ListMode({ nextUp, isWide }: LayoutProps) {
  const labels = useEventLabels();
  return (
    <div className={styles.content}>
      {nextUp.isBusy && <i className={styles.progress} data-moves />}
      <PullToRefresh onRefresh={nextUp.refreshNextUp}>
        <div ref={nextUp.list} className={styles.list}>
          {nextUp.days.size === 0 ? (
            <NextUpEmptyState nextUp={nextUp} />
          ) : isWide ? (
            <WideList days={nextUp.days} />
          ) : (
            [...nextUp.days].map(([day, events]) => (
              <section key={day} className={styles.day}>
                <h3 className={styles.dayLabel}>{labels.nextUpDayLabel(day)}</h3>
                <DayCards events={events} />
              </section>
            ))
          )}
        </div>
      </PullToRefresh>
    </div>
  );
}

function MonthMode({ nextUp, monthMode: { month, showMonth, selectedDay, selectDay }, isWide }: LayoutProps) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const eventsByDay = groupEventsByDay(nextUp.events, labels.zone);
  const events = eventsByDay.get(selectedDay) ?? [];
  const dotColours = new Map(
    [...eventsByDay].map(([day, ofDay]) => [day, ofDay.map(({ eventType }) => EVENT_DOT_COLOURS[eventType])]),
  );
  const label = labels.nextUpDayLabel(selectedDay);
  const list = (
    <div ref={nextUp.list} className={styles.list}>
      {isWide ? (
        <NextUpSectionHeader text={label} />
      ) : selectedDay === startOfDay(labels.now) ? (
        <DayTitle day={selectedDay} />
      ) : (
        <h3 className={styles.dayLabel}>{label}</h3>
      )}
      {events.length > 0 ? (
        <DayCards events={events} />
      ) : (
        <EmptyState glyph="calendar" text={t('nextUpScreen.noEventsForDay')} />
      )}
    </div>
  );
  return (
    <div className={styles.monthMode}>
      <aside>
        <MonthCalendar
          month={month}
          selectedDay={selectedDay}
          dotColours={dotColours}
          onDaySelected={selectDay}
          onMonthChanged={showMonth}
          large={isWide}
        />
        {isWide && <NextUpDayHeader day={selectedDay} events={events} />}
      </aside>
      <div className={styles.content}>
        {nextUp.isSyncing && <i className={styles.progress} data-moves />}
        {isWide ? list : <PullToRefresh onRefresh={nextUp.refreshNextUp}>{list}</PullToRefresh>}
      </div>
    </div>
  );
}

const DayCards = ({ events }: { events: readonly CalendarEvent[] }) => (
  <div className={styles.cards}>
    {events.map((event) => (
      <CardForEvent key={event.id} event={event} />
    ))}
  </div>
);

function DayTitle({ day }: { day: number }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  return (
    <h3 className={styles.dayTitle}>
      {day === startOfDay(Date.now()) && <b>{t('nextUpScreen.today')}</b>}
      {formatDateLocalized('EEEE d MMMM', new Date(day))}
    </h3>
  );
}

function NextUpDayHeader({ day, events }: { day: number; events: readonly CalendarEvent[] }) {
  const { t } = useTranslation();
  const matches = events.filter(({ eventType }) => eventType === 'match').length;
  const releases = events.filter(isRelease).length;
  return (
    <section className={styles.daySummary}>
      <DayTitle day={day} />
      <p>
        <b>{t('nextUpScreen.events', { count: events.length })}</b>
        {matches > 0 && <span style={{ color: '#00d9ff' }}>● {matches}</span>}
        {releases > 0 && <span style={{ color: 'var(--accent-colour)' }}>● {releases}</span>}
      </p>
    </section>
  );
}
