import { Fragment, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay, startOfMonth } from '#core/days.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { MonthCalendar } from '../../cards/month_calendar.tsx';
import { useChosenDay } from '../../cards/use_chosen_day.ts';
import { capitalizeFirst } from '../../data/sports_names.ts';
import type { AgendaLayoutProps } from '../agenda_model.ts';
import type { AgendaListItem } from '../agenda_sections.ts';
import { AgendaItemPane } from './agenda_item_pane.tsx';
import {
  AgendaErrorView,
  AgendaLegend,
  AgendaSuggestions,
  DOT_COLOURS,
  FollowChips,
} from './agenda_parts.tsx';
import { AgendaRow } from './agenda_row.tsx';
import {
  AGENDA_RANGES,
  type AgendaRange,
  agendaRangeBounds,
  defaultAgendaSelection,
  groupAgendaDays,
  monthDots,
  wideAgendaItems,
} from './wide_agenda.ts';
import styles from './wide_agenda_view.module.css';

/** The agenda of wide windows: a month calendar, the chosen days, and the details of the selected row. */
export function WideAgendaView(layout: AgendaLayoutProps) {
  const { content, actions } = layout;
  const { status, now } = content;
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { bottomBarClearance } = useLayoutMetrics();
  const { selectedDay, selectDay, month, showMonth } = useChosenDay(now);
  const [range, setRange] = useState<AgendaRange>('day');
  const [selectedKey, setSelectedKey] = useState<string | null>(null);

  const items = useMemo(() => (content.status === 'ready' ? wideAgendaItems(content) : []), [content]);
  const dotColours = useMemo(
    () =>
      new Map([...monthDots(items, now)].map(([day, dots]) => [day, dots.map((dot) => DOT_COLOURS[dot])])),
    [items, now],
  );
  const days = useMemo(
    () => groupAgendaDays(items, selectedDay, range, now),
    [items, selectedDay, range, now],
  );
  const shown = days.flatMap(({ dayItems, nightItems }) => [...dayItems, ...nightItems]);
  const selected = shown.find(({ key }) => key === selectedKey) ?? defaultAgendaSelection(shown, now);

  const chooseDay = (day: number) => {
    selectDay(day);
    setSelectedKey(null);
  };
  const chooseRange = (chosen: AgendaRange) => {
    setRange(chosen);
    setSelectedKey(null);
  };
  const row = (item: AgendaListItem) => (
    <AgendaRow
      key={item.key}
      item={item}
      content={content}
      isSelected={item === selected}
      onTap={() => setSelectedKey(item.key)}
    />
  );
  return (
    <div className={styles.page} style={{ '--bar-clearance': `${bottomBarClearance}px` }}>
      <aside className={styles.side}>
        <MonthCalendar
          month={month}
          selectedDay={selectedDay}
          dotColours={dotColours}
          onDaySelected={chooseDay}
          onMonthChanged={showMonth}
          greysPast
        />
        <AgendaLegend />
        <FollowChips {...layout} isCompact />
      </aside>
      <div className={styles.days}>
        <header>
          <RangeTitle day={selectedDay} range={range} now={now} />
          <div className={styles.ranges}>
            {AGENDA_RANGES.map((each) => (
              <button
                key={each}
                type="button"
                aria-pressed={each === range}
                onClick={() => chooseRange(each)}
              >
                {t(`discovery.agenda.range.${each}`)}
              </button>
            ))}
          </div>
        </header>
        <div key={`${selectedDay} ${range}`} className={styles.rows}>
          {status === 'loading' && (
            <div className={styles.note}>
              <Spinner size={32} />
            </div>
          )}
          {status === 'failed' && <AgendaErrorView onRetry={actions.reload} />}
          {status === 'ready' && days.length === 0 && (
            <p className={styles.note}>{t('discovery.agenda.nothingThatDay')}</p>
          )}
          {days.map(({ date, dayItems, nightItems }) => (
            <Fragment key={date}>
              {range !== 'day' && <h3>{formatDateLocalized('EEE d', new Date(date))}</h3>}
              {dayItems.map(row)}
              {nightItems.length > 0 && <h3 className={styles.night}>{t('discovery.agenda.night')}</h3>}
              {nightItems.map(row)}
            </Fragment>
          ))}
          <AgendaSuggestions {...layout} />
        </div>
      </div>
      <div className={styles.detail}>
        {selected ? (
          <AgendaItemPane item={selected} actions={actions} />
        ) : (
          <p className={styles.note}>{t('discovery.agenda.subtitle')}</p>
        )}
      </div>
    </div>
  );
}

const NEAR_DAYS = [
  [-1, 'discovery.agenda.yesterday'],
  [0, 'discovery.agenda.bucket.today'],
  [1, 'discovery.agenda.bucket.tomorrow'],
] as const;

function RangeTitle({ day, range, now }: { day: number; range: AgendaRange; now: number }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const format = (pattern: string, time = day) => formatDateLocalized(pattern, new Date(time));
  const [first, last] = agendaRangeBounds(day, range);
  const near = NEAR_DAYS.find(([days]) => startOfDay(now, days) === day)?.[1];
  const title = {
    day: format('EEEE d MMMM'),
    week:
      startOfMonth(first) === startOfMonth(last)
        ? `${format('d', first)} – ${format('d MMMM', last)}`
        : `${format('d MMM', first)} – ${format('d MMM', last)}`,
    month: format('MMMM y'),
  }[range];
  return (
    <div className={styles.title}>
      <p>{range !== 'day' ? t(`discovery.agenda.range.${range}`) : near ? t(near) : format('y')}</p>
      <h1>{capitalizeFirst(title)}</h1>
    </div>
  );
}
