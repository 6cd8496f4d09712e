import type { LocalNotificationService } from '#core/services/local_notification_service.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { NotificationNavigator } from './services/notification_navigator.ts';
import type { NotifsRealtime } from './services/notifs_realtime.ts';
import type { PushPrePermission } from './services/push_pre_permission.ts';
import type { NotificationInbox } from './stores/notification_inbox.ts';

export interface NotificationServices {
  readonly inbox: NotificationInbox;
  readonly notificationNavigator: NotificationNavigator;
  readonly notifsRealtime: NotifsRealtime;
  readonly pushNotifications: LocalNotificationService;
  readonly pushPermission: PushPrePermission;
}
export const useNotifications = servicesHook<NotificationServices>();
