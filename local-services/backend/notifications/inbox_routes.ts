import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { profileOf, type SignedIn } from '../calls.ts';
import type { Household } from '../household.ts';
import { Refused } from '../refused.ts';
import { answer, done, routes } from '../routes.ts';
import { INBOX_LANGUAGE } from './notifier.ts';

/** What the calling profile sees of the inbox: what concerns everybody, and what was announced to itself. */
function isForCaller(context: Context<SignedIn>) {
  const { id } = profileOf(context);
  return ({ metadata }: Api.Notification) => !metadata?.profileId || metadata.profileId === id;
}

export function notificationRoutes() {
  const read = async (household: Household, isMeant: (notification: Api.Notification) => boolean) => {
    const all = household.list<Api.Notification>('notifications');
    const changed = all.map((each) => (isMeant(each) ? { ...each, isRead: true } : each));
    await household.put('notifications', changed);
  };
  return routes()
    .get('/system/notifications', async (context) => {
      const { household } = context.var;
      const language = context.req.header('Accept-Language');
      if (language && language !== household.get(INBOX_LANGUAGE))
        await household.put(INBOX_LANGUAGE, language);
      const notifications = household.list<Api.Notification>('notifications').filter(isForCaller(context));
      const unreadCount = notifications.filter(({ isRead }) => !isRead).length;
      return answer(context, { notifications, unreadCount });
    })
    .patch('/system/notifications/read-all', async (context) => {
      await read(context.var.household, isForCaller(context));
      return done(context);
    })
    .patch('/system/notifications/:id/read', async (context) => {
      const id = context.req.param('id');
      const { household } = context.var;
      if (!household.list<Api.Notification>('notifications').some((each) => each.id === id))
        throw new Refused(404, 'No such notification');
      await read(household, (each) => each.id === id);
      return done(context);
    });
}
