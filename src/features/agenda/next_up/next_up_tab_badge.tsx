import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { isLiveNow } from '../data/calendar/event_state.ts';
import styles from './next_up_tab_badge.module.css';

/** Says that a match is live, or else how many events there are today. */
export function NextUpTabBadge() {
  const { t } = useTranslation();
  const { calendar } = useAgenda();
  const isLive = useNotifier(calendar, ({ events }) => events.some((event) => isLiveNow(event)));
  const count = useNotifier(calendar, ({ todayEvents }) => todayEvents.length);
  if (!isLive && count === 0) return null;
  return (
    <b className={styles.badge} data-live={isLive || undefined} aria-hidden>
      {isLive ? t('common.live') : count > 9 ? '9+' : count}
    </b>
  );
}
