import { useEffect, useRef } from 'react';
import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNow } from '#kit/use_now.ts';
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
  const now = useNow(REFRESH_MS);
  const refreshedAt = useRef(now);
  useEffect(() => void inbox.load(), [inbox]);
  useAskAgain(inbox);
  useEffect(() => {
    const maxAgeMs = notifsRealtime.isConnected ? CONNECTED_REFRESH_MS : REFRESH_MS;
    if (isYoungerThan(maxAgeMs, refreshedAt.current, now)) return;
    refreshedAt.current = now;
    inbox.invalidate();
    void inbox.load();
  }, [inbox, notifsRealtime, now]);
  if (count === 0) return null;
  if (!isCompactWidth) return <i className={styles.dot} />;
  return (
    <span className={styles.count} dir="ltr">
      {count > 99 ? '99+' : count}
    </span>
  );
}
