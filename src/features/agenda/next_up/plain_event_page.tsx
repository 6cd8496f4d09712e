import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { LeadTimeCard } from '../cards/lead_time_card.tsx';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { hasStarted, isRelease } from '../data/calendar/event_state.ts';
import { capitalizeFirst } from '../data/sports_names.ts';
import styles from './plain_event_page.module.css';
import { useEventLabels } from './use_event_labels.ts';

/** What is known of an event that is no match, and that has no title or person to open. */
export function PlainEventPage({ event: opened }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { close } = useRoute();
  const event =
    useNotifier(useAgenda().calendar, ({ events }) => events.find(({ id }) => id === opened.id)) ?? opened;
  const labels = useEventLabels();
  const { league, venue, city } = event.metadata;
  const day = capitalizeFirst(labels.eventDate(event, 'EEEE d MMMM'));
  const facts: [Glyph, string | null][] = [
    ['date', isRelease(event) ? day : `${day} · ${labels.kickoff(event)}`],
    ['competition', league],
    ['venue', venue && formatList(t, [venue, city])],
    ['whereToWatch', formatList(t, event.iptvChannels)],
  ];
  const card = (
    <div className={styles.card}>
      <p className={styles.when}>{labels.relativeDayLabel(event)}</p>
      <h1>
        <bdi>{event.title}</bdi>
      </h1>
      {event.description && (
        <p>
          <bdi>{event.description}</bdi>
        </p>
      )}
      {facts.map(
        ([glyph, text]) =>
          text && (
            <p key={glyph} className={styles.fact}>
              <AppIcon glyph={glyph} size="1.3em" />
              <bdi>{text}</bdi>
            </p>
          ),
      )}
    </div>
  );
  return (
    <main className={styles.page} aria-label={event.title}>
      {isTvDevice ? (
        <TvFocusable autofocus label={event.title}>
          {card}
        </TvFocusable>
      ) : (
        <>
          <IconButton glyph="back" label={t('common.back')} onPress={() => close()} />
          {card}
          {!hasStarted(event) && <LeadTimeCard event={event} />}
        </>
      )}
    </main>
  );
}
