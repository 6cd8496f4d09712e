import { randomUUID } from 'node:crypto';
import { Hono } from 'hono';
import type { Realtime } from '../realtime/realtime.ts';
import { answer, Refused, type SignedIn } from './calls.ts';
import type { Household } from './household.ts';

export interface Notification {
  id: string;
  type: string;
  title: string;
  message: string;
  metadata?: object;
  isRead: boolean;
  createdAt: string;
}
const KEPT = 100;

export function notificationRoutes() {
  const read = async (household: Household, isMeant: (notification: Notification) => boolean) => {
    const all = household.list<Notification>('notifications');
    const changed = all.map((each) => (isMeant(each) ? { ...each, isRead: true } : each));
    await household.put('notifications', changed);
  };
  return new Hono<SignedIn>()
    .get('/system/notifications', (context) => {
      const notifications = context.var.household.list<Notification>('notifications');
      const unreadCount = notifications.filter(({ isRead }) => !isRead).length;
      return answer(context, { notifications, unreadCount });
    })
    .patch('/system/notifications/read-all', async (context) => {
      await read(context.var.household, () => true);
      return answer(context);
    })
    .patch('/system/notifications/:id/read', async (context) => {
      const id = context.req.param('id');
      const { household } = context.var;
      if (!household.list<Notification>('notifications').some((each) => each.id === id))
        throw new Refused(404, 'No such notification');
      await read(household, (each) => each.id === id);
      return answer(context);
    });
}

/** Stores a notification and publishes it to the connected devices. */
export async function notify(
  household: Household,
  realtime: Pick<Realtime, 'publish'>,
  { type, title, message, metadata = {} }: Pick<Notification, 'type' | 'title' | 'message' | 'metadata'>,
) {
  const createdAt = new Date().toISOString();
  const notification = { id: randomUUID(), type, title, message, metadata, isRead: false, createdAt };
  const all = household.list<Notification>('notifications');
  await household.put('notifications', [notification, ...all].slice(0, KEPT));
  const { accountId } = household;
  realtime.publish({ table: 'notifications', type: 'INSERT', accountId, record: notification });
}
