import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { MINUTE_MS, startOfDay } from '#core/days.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNow } from '#kit/use_now.ts';
import { useAgenda } from '../agenda_services.ts';
import { isRunning } from '../data/calendar/event_state.ts';
import styles from './next_up_tab_badge.module.css';

/** Says that a match is live, or else how many events there are today. */
export function NextUpTabBadge() {
  const { t } = useTranslation();
  const { calendar } = useAgenda();
  const now = useNow(MINUTE_MS);
  const isLive = useNotifier(calendar, ({ events }) => events.some((event) => isRunning(event, now)));
  const count = useNotifier(calendar, ({ todayEvents }) => todayEvents.length);
  const isOfToday = useNotifier(
    calendar,
    ({ lastUpdatedAt }) => lastUpdatedAt === null || startOfDay(lastUpdatedAt) === startOfDay(now),
  );
  // Only the backend knows that a match has ended, and what another day brings.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again with each step of the clock
  useEffect(() => {
    if (isLive || !isOfToday) void calendar.refreshIfStale();
  }, [calendar, isLive, isOfToday, now]);
  if (!isLive && count === 0) return null;
  return (
    <b className={styles.badge} data-live={isLive || undefined} aria-hidden>
      {isLive ? t('common.live') : count > 9 ? '9+' : count}
    </b>
  );
}
