import { openNotificationsSheet, UnreadBadge } from '#features/notifications';
import type { Places } from '../places.ts';

export default {
  header: { notifications: { open: openNotificationsSheet, Badge: UnreadBadge } },
} satisfies Places;
