import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { LocalNotificationService } from '#core/services/local_notification_service.ts';
import type { Platform } from '#platform/platform.ts';

const CHOICE_KEY = 'push_perm_choice';

/**
 * Decides when to ask for the notification permission, and remembers that it has asked. The browser knows the
 * answer, which the viewer can change there. Televisions get no pushes.
 */
export class PushPrePermission {
  constructor(
    private readonly platform: Pick<Platform, 'push' | 'preferences'>,
    private readonly service: Pick<LocalNotificationService, 'init'>,
    private readonly device: { readonly isTvDevice: boolean },
  ) {}

  /** Never asks. */
  ensureInitializedIfGranted() {
    if (this.device.isTvDevice) return;
    if (this.platform.push.permission() === 'granted') this.#remember('granted');
  }

  /** Asks once. `force` asks again, after the viewer has done something that needs notifications. */
  async maybeShow({ force = false } = {}) {
    if (this.device.isTvDevice || (this.#choice && !force)) return;
    const permission = await this.platform.push.requestPermission();
    this.#remember(permission === 'granted' ? 'granted' : 'later');
  }

  get #choice() {
    return this.platform.preferences.getText(CHOICE_KEY);
  }

  #remember(choice: 'granted' | 'later') {
    if (choice !== this.#choice)
      void this.platform.preferences.set(CHOICE_KEY, choice).catch(ignoreExpectedFailure);
    if (choice === 'granted') void this.service.init();
  }
}
