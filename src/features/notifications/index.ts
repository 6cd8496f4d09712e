export type { NotificationServices } from './notification_services.ts';
export { openNotificationsSheet } from './pages.ts';
export { UnreadBadge } from './screens/unread_badge.tsx';
export { linkedTitle, type NotificationLink } from './services/app_notification.ts';
export { NotificationNavigator } from './services/notification_navigator.ts';
export { type MatchStartingBanner, NotifsRealtime } from './services/notifs_realtime.ts';
export { PushPrePermission } from './services/push_pre_permission.ts';
export { NotificationInbox } from './stores/notification_inbox.ts';
