import { randomUUID } from 'node:crypto';
import type * as Api from '#api/index.ts';
import type { Realtime } from '../../realtime/realtime.ts';
import type { Household } from '../household.ts';
import type { PushChoices, PushDevice } from '../settings.ts';
import { type Messages, messagesIn } from './messages.ts';
import type { PushRelay } from './push_relay.ts';

interface NewNotification {
  type: string;
  /** The preference that decides whether it is pushed. The inbox always gets it. */
  choice: Exclude<keyof PushChoices, 'language'>;
  title: string;
  message(messages: Messages): string;
  deepLink: Api.DeepLink;
  profileId?: string;
  metadata?: Omit<Api.NotificationFacts, 'deepLink' | 'profileId'>;
}

const KEPT = 100;
/** The stored language in which the account last read its inbox. */
export const INBOX_LANGUAGE = 'inbox-language';

/** Puts a notification in the account's inbox and sends it to its devices. */
export class Notifier {
  readonly #realtime: Pick<Realtime, 'publish'>;
  readonly #relay: Pick<PushRelay, 'send'>;

  constructor(realtime: Pick<Realtime, 'publish'>, relay: Pick<PushRelay, 'send'>) {
    this.#realtime = realtime;
    this.#relay = relay;
  }

  async notify(household: Household, { type, choice, title, deepLink, profileId, ...rest }: NewNotification) {
    const choices = household.get<PushChoices>('push') ?? {};
    const devices = household.list<PushDevice>('push-devices');
    const language = choices.language ?? devices[0]?.language ?? household.get<string>(INBOX_LANGUAGE);
    const notification: Api.Notification = {
      id: randomUUID(),
      type,
      title,
      message: rest.message(messagesIn(language)),
      metadata: { ...rest.metadata, deepLink, profileId },
      isRead: false,
      createdAt: new Date().toISOString(),
    };
    await household.put('notifications', [notification, ...household.list('notifications')].slice(0, KEPT));
    const { accountId } = household;
    this.#realtime.publish({ table: 'notifications', type: 'INSERT', accountId, record: notification });
    if (choices[choice] === false) return;
    const data: Api.PushedData = {
      notificationId: notification.id,
      notificationType: type,
      deepLink: JSON.stringify(deepLink),
      ...(profileId && { profileId }),
    };
    for (const { fcmToken } of devices)
      this.#relay.send(fcmToken, { notification: { title, body: notification.message }, data });
  }
}
