import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { isRelease } from '../../data/calendar/event_state.ts';
import { CardForEvent } from '../cards/card_for_event.tsx';
import { EVENT_ACCENT_COLOURS, FeaturedBackdrop } from '../cards/event_artwork.tsx';
import { ChannelName } from '../cards/event_card.tsx';
import type { EventsByDay } from '../next_up_list.ts';
import { dayOpacity, NextUpSectionHeader } from '../next_up_parts.tsx';
import { useEventLabels } from '../use_event_labels.ts';
import { useOpenEvent } from '../use_open_event.tsx';
import styles from './wide_list.module.css';

const PARTICLES = Array.from({ length: 40 }, (_, id) => ({
  id,
  style: {
    left: `${Math.random() * 100}%`,
    top: `${Math.random() * 100}%`,
    width: 1 + 2 * Math.random(),
    opacity: 0.3 + 0.7 * Math.random(),
  },
}));

/** The first event as a large card, the rest of its day in a carousel, and a row for each later day. */
export function WideList({ days }: { days: EventsByDay }) {
  const labels = useEventLabels();
  const [first, ...later] = days;
  const [featured, ...alsoToday] = first?.[1] ?? [];
  return (
    <div className={styles.list}>
      {featured && <NextUpEventCard key={`${featured.eventType}_${featured.title}`} event={featured} />}
      {alsoToday.length > 0 && <AlsoToday key={alsoToday.length} events={alsoToday} />}
      {later.map(([day, events], index) => (
        <section key={day} style={{ opacity: dayOpacity(index) }}>
          <NextUpSectionHeader text={labels.nextUpDayLabel(day)} />
          <div className={styles.row}>
            {events.map((event) => (
              <NextUpCardCell key={event.id} event={event} />
            ))}
          </div>
        </section>
      ))}
    </div>
  );
}

const NextUpCardCell = ({ event }: { event: CalendarEvent }) => (
  <div className={styles.cell}>
    <CardForEvent event={event} density="compact" />
  </div>
);

function AlsoToday({ events }: { events: readonly CalendarEvent[] }) {
  const { t } = useTranslation();
  const carousel = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(0);
  const followScroll = () => {
    const { scrollLeft, scrollWidth, clientWidth } = carousel.current!;
    setPage(Math.round((Math.abs(scrollLeft) / (scrollWidth - clientWidth)) * (events.length - 1)));
  };
  const showPage = (index: number) => {
    setPage(index);
    carousel.current?.children[index]?.scrollIntoView({
      behavior: 'smooth',
      inline: 'center',
      block: 'nearest',
    });
  };
  return (
    <section>
      <h3 className={styles.alsoToday}>{t('nextUpScreen.alsoToday')}</h3>
      <div ref={carousel} className={styles.carousel} onScroll={followScroll}>
        {events.map((event, index) => (
          <div key={event.id} data-current={index === page || undefined}>
            <NextUpCardCell event={event} />
          </div>
        ))}
      </div>
      {events.length > 1 && (
        <div className={styles.dots}>
          {events.map(({ id, title, eventType }, index) => (
            <button
              key={id}
              type="button"
              aria-label={title}
              aria-current={index === page}
              style={{ '--event-accent': EVENT_ACCENT_COLOURS[eventType] }}
              onClick={() => showPage(index)}
            />
          ))}
        </div>
      )}
    </section>
  );
}

function NextUpEventCard({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const openNextUpEvent = useOpenEvent();
  const { title, description, metadata } = event;
  const days = labels.daysUntilEvent(event);
  const countdown = () => {
    if (days > 1) return t('nextUpScreen.daysLeft', { count: days });
    if (days < 0) return isRelease(event) ? labels.releaseCountdown(event) : labels.relativeDayLabel(event);
    return t(days === 0 ? 'nextUpScreen.today' : 'nextUpScreen.tomorrow');
  };
  return (
    <section className={styles.featured} style={{ '--event-accent': EVENT_ACCENT_COLOURS[event.eventType] }}>
      <FeaturedBackdrop event={event} />
      {/* For the mouse only: the card beside the texts opens the same event for keyboards and screen
          readers. */}
      <div className={styles.veil} aria-hidden onClick={() => openNextUpEvent(event)}>
        {PARTICLES.map(({ id, style }) => (
          <i key={id} style={style} />
        ))}
      </div>
      <div className={styles.texts}>
        <span className={styles.kind}>{labels.eventKindLabel(event)}</span>
        <h2 data-large={!description || undefined}>{title}</h2>
        <div className={styles.timeLine}>
          {event.eventType === 'match' ? (
            <>
              <AppIcon glyph="time" size={18} />
              {labels.kickoff(event)} · {labels.relativeDayLabel(event)}
              <ChannelName event={event} />
            </>
          ) : (
            <>
              <b>{countdown()}</b>
              {metadata.character && <i>{`${t('predictedVod.asRole')} ${metadata.character}`}</i>}
            </>
          )}
        </div>
        {description && <p>{description}</p>}
      </div>
      <div className={styles.floating}>
        <CardForEvent event={event} density="dense" />
      </div>
    </section>
  );
}
