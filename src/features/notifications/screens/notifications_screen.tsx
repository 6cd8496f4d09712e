import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { DAY_MS } from '#core/days.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { type NotificationServices, useNotifications } from '../notification_services.ts';
import type { AppNotification } from '../services/app_notification.ts';
import styles from './notifications_screen.module.css';

const ICONS = new Map<string, [glyph: Glyph, colour: string]>([
  ['PLAYLIST_OFFLINE', ['offline', '#ef476f']],
  ['PLAYLIST_ONLINE', ['online', '#06d6a0']],
  ['PLAYLIST_WARNING', ['warning', '#ffb627']],
  ['MATCH_STARTING', ['football', '#ffb627']],
  ['CONTENT_AVAILABLE', ['trailer', '#00d9ff']],
  ['CONTENT_LATE_ARRIVAL', ['expected', '#ffb627']],
  ['EPISODE_AVAILABLE', ['trailer', '#00d9ff']],
  ['RECOMMENDATION', ['sparkle', '#bb86fc']],
  ['REACTIVATION', ['favouriteOn', '#ff6b6b']],
]);

/** Closing the sheet marks everything as read. */
export async function openNotificationsSheet(screen: ScreenContext, { inbox }: NotificationServices) {
  await showAdaptiveSheet(screen, <NotificationsScreen />, { maxWidth: 480 });
  if (inbox.unreadCount > 0) await inbox.markAllAsRead();
}

function NotificationsScreen() {
  const { t } = useTranslation();
  const { inbox } = useNotifications();
  const state = useNotifier(inbox, (resource) => resource.state);
  useEffect(() => void inbox.refresh(), [inbox]);
  const notifications = state.kind === 'ready' ? state.value.notifications : null;
  const count = notifications?.filter(({ isRead }) => !isRead).length ?? 0;
  const markAll = () => {
    mediumHaptic();
    void inbox.markAllAsRead();
  };
  return (
    <SheetSurface label={t('notifications.title')} className={styles.sheet}>
      <header className={styles.header}>
        <AppIcon glyph="notifications" size={26} colour="var(--light-accent-colour)" />
        <div>
          <h2>{t('notifications.title')}</h2>
          {notifications && (
            <p>{count > 0 ? t('notifications.unreadCount', { count }) : t('notifications.allRead')}</p>
          )}
        </div>
        {count > 0 && (
          <ActionButton variant="text" label={t('notifications.markAllRead')} onPress={markAll} />
        )}
      </header>
      <div key={state.kind} className={styles.content}>
        {state.kind === 'failed' ? (
          <EmptyState
            glyph="loadFailed"
            text={t('notifications.errorLoading')}
            actions={[{ label: t('notifications.retry'), onPress: () => void inbox.refresh() }]}
          />
        ) : !notifications ? (
          [0, 1, 2].map((row) => <ShimmerBox key={row} height={76} radius={14} />)
        ) : notifications.length === 0 ? (
          <EmptyState glyph="reminderOff" text={t('notifications.empty')} />
        ) : (
          notifications.map((notification, index) => (
            <NotificationRow key={notification.id || index} notification={notification} index={index} />
          ))
        )}
      </div>
    </SheetSurface>
  );
}

function NotificationRow({ notification, index }: { notification: AppNotification; index: number }) {
  const { inbox, notificationNavigator } = useNotifications();
  const { close } = useRoute();
  const { id, type, title, message, metadata, isRead, createdAt } = notification;
  const [glyph, colour] = ICONS.get(type.toUpperCase()) ?? ['notifications', '#9ca0b0'];
  const open = () => {
    selectionHaptic();
    if (!isRead) void inbox.markAsRead(id);
    close();
    void notificationNavigator.handleNotificationTap({ ...metadata, notificationType: type }, 'inapp');
  };
  return (
    <button
      type="button"
      className={styles.row}
      style={{ animationDuration: `${200 + Math.min(50 * index, 300)}ms` }}
      data-unread={!isRead || undefined}
      onClick={open}
    >
      <span className={styles.icon} style={{ color: colour }}>
        <AppIcon glyph={glyph} size={20} />
      </span>
      <strong dir="auto">{title}</strong>
      <time>{useRelativeTime(createdAt)}</time>
      <p dir="auto">{message}</p>
    </button>
  );
}

function useRelativeTime(time: number) {
  const { formatDateLocalized, formatTimeAgo } = useFormats();
  const ageMs = Date.now() - time;
  return ageMs < 7 * DAY_MS ? formatTimeAgo(ageMs) : formatDateLocalized('d MMM', new Date(time));
}
