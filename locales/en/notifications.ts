/**
 * Supplies the texts of the notification list. Both unreadCount forms read alike in English, but
 * count selects one of the two suffixes, so both are needed.
 */
const notifications = {
  title: 'Notifications',
  unreadCount_one: '{{count}} unread',
  unreadCount_other: '{{count}} unread',
  allRead: 'You are up to date',
  markAllRead: 'Mark all read',
  errorLoading: 'Your notifications could not be loaded.',
  retry: 'Try again',
  empty: 'No notifications yet',
} as const;
export default notifications;

declare module 'i18next' {
  interface Texts {
    notifications: typeof notifications;
  }
}
