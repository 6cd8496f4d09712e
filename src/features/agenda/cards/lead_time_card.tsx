/*
 * Offers four lead times for an event's reminder and saves the chosen one through the calendar
 * service. The choice is highlighted at once, before the save has finished, and further taps are
 * ignored until then.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatDuration } from '#kit/theme/formats.ts';
import { useAgenda } from '../agenda_services.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import styles from './lead_time_card.module.css';

/**
 * In minutes, as `changeNotifyBefore` receives them. An event with another value, such as 45,
 * shows no button as pressed.
 */
const ALERT_MINUTES = [15, 30, 60, 120];

/** How long before an event of the calendar the viewer is reminded of it. */
export function LeadTimeCard({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const { calendar } = useAgenda();
  // Holds the value being saved, and null when idle. It serves both as the lock against a second
  // save and as the highlighted value.
  const [requested, setRequested] = useState<number | null>(null);

  async function selectLeadTime(minutes: number) {
    if (requested !== null) return;
    setRequested(minutes);
    await calendar.changeNotifyBefore(event.id, minutes);
    // From here on the highlight follows `event.notifyBefore` again, so the new value has to
    // arrive through the `event` prop.
    setRequested(null);
  }

  return (
    <section className={styles.card}>
      <AppIcon glyph="reminderOff" size={18} />
      <h3>{t('matchDetail.remindMe')}</h3>
      <div>
        {ALERT_MINUTES.map((minutes) => (
          <button
            key={minutes}
            type="button"
            aria-pressed={minutes === (requested ?? event.notifyBefore)}
            onClick={() => selectLeadTime(minutes)}
          >
            {formatDuration(t, minutes)}
          </button>
        ))}
      </div>
    </section>
  );
}
