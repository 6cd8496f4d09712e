import { useEffect } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNotifications } from '../notification_services.ts';
import styles from './unread_badge.module.css';

const REFRESH_MS = MINUTE_MS;
/** Only in case a message was lost. */
const CONNECTED_REFRESH_MS = 10 * MINUTE_MS;

/** Counts the unread notifications on the header's bell, and keeps the inbox fresh while it is shown. */
export function UnreadBadge() {
  const { inbox, notifsRealtime } = useNotifications();
  const { isCompactWidth } = useLayoutMetrics();
  const count = useNotifier(inbox, ({ unreadCount }) => unreadCount);
  useEffect(() => {
    void inbox.load();
    let refreshedAt = Date.now();
    const timer = setInterval(() => {
      if (notifsRealtime.isConnected && Date.now() - refreshedAt < CONNECTED_REFRESH_MS) return;
      refreshedAt = Date.now();
      void inbox.refresh();
    }, REFRESH_MS);
    return () => clearInterval(timer);
  }, [inbox, notifsRealtime]);
  if (count === 0) return null;
  if (!isCompactWidth) return <i className={styles.dot} />;
  return (
    <span className={styles.count} dir="ltr">
      {count > 99 ? '99+' : count}
    </span>
  );
}
