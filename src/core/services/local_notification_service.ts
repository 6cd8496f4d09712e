import type { Push, PushMessage } from '#platform/push.ts';
import type { SessionStore } from '../auth/session_store.ts';
import type { DeviceRecord } from '../device_facts.ts';
import { Latest, type PendingRequest } from '../latest.ts';
import { createLog } from '../log.ts';
import type { BackendClient } from '../net/backend_client.ts';
import { pathTo } from '../net/path_to.ts';
import { pause } from '../wait_at_most.ts';
import { ignoreExpectedFailure } from './failure.ts';

interface LocalNotificationOptions {
  push: Push;
  http: Pick<BackendClient, 'post' | 'delete'>;
  session: Pick<SessionStore, 'hasSession' | 'signOutEvents'>;
  device: DeviceRecord;
  onMessage(data: PushMessage['data']): void;
  onTap(data: PushMessage['data']): void;
}

const REQUEST_MS = 10_000;
const RETRY_AFTER_MS = [2000, 4000];
const log = createLog('Push');

/** Registers this device for the signed-in user's push messages, shows them, and passes on their taps. */
export class LocalNotificationService {
  /**
   * Kept once the device is registered. A set-up that did not get that far is run again by the next `init`.
   */
  #setUp: Promise<void> | null = null;
  readonly #setUps = new Latest();
  readonly #stopListening: (() => void)[];

  constructor(private readonly options: LocalNotificationOptions) {
    const { push, session, onMessage, onTap } = options;
    this.#stopListening = [
      push.onMessage((message) => {
        push.showNotification(message);
        onMessage(message.data);
      }),
      push.onOpened(({ data }) => onTap(data)),
      // A refused session ends without the features being reset.
      session.signOutEvents.listen((cause) => cause === 'refused' && void this.reset()),
    ];
  }

  /** May ask for the permission. Concurrent calls share one set-up. Never rejects. */
  init() {
    this.#setUp ??= this.#runSetUp(this.#setUps.next());
    return this.#setUp;
  }

  /** Call this while the session still exists. Never rejects. */
  async unregisterToken() {
    const { http, session, device } = this.options;
    const unregistered =
      this.#setUp !== null &&
      session.hasSession() &&
      http
        .delete(pathTo('/push/unregister', { deviceId: device.deviceId }), undefined, {
          timeoutMs: REQUEST_MS,
        })
        .catch(ignoreExpectedFailure);
    await Promise.all([unregistered, this.reset()]);
  }

  /** Deletes the token, so that nothing arrives for the user who left even if the backend was not told. */
  async reset() {
    this.#setUps.cancel();
    this.#setUp = null;
    await this.options.push.deleteToken().catch(ignoreExpectedFailure);
  }

  dispose() {
    this.#setUps.cancel();
    this.options.push.disconnect();
    for (const stop of this.#stopListening) stop();
  }

  async #runSetUp(setUp: PendingRequest) {
    const isRegistered = await this.#setUpMessaging(setUp).catch((error) => log('set-up failed:', error));
    if (!isRegistered && setUp.isCurrent) this.#setUp = null;
  }

  async #setUpMessaging(setUp: PendingRequest) {
    const { push, session, onTap } = this.options;
    if ((await push.requestPermission()) !== 'granted' || !setUp.isCurrent || !session.hasSession())
      return false;
    const token = await push.token();
    const first = push.takeFirstMessage();
    if (first) onTap(first.data);
    for (const delayMs of RETRY_AFTER_MS) {
      if (await this.#registerToken(token, setUp)) return true;
      if (!setUp.isCurrent) return false;
      await pause(delayMs);
    }
    return this.#registerToken(token, setUp);
  }

  async #registerToken(fcmToken: string, setUp: PendingRequest) {
    const { http, device } = this.options;
    if (!setUp.isCurrent) return false;
    const { deviceId, devicePlatform: platform, deviceName, deviceType } = device;
    const body = { fcmToken, deviceId, platform, deviceName, deviceType };
    const response = await http
      .post('/push/register', body, { timeoutMs: REQUEST_MS })
      .catch(ignoreExpectedFailure);
    if (response?.status !== 200) log('token not registered:', response?.status ?? 'no response');
    return response?.status === 200;
  }
}
