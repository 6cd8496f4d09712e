import { rememberViewer, type Viewer } from '#core/auth/viewer.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import {
  type CalendarService,
  type ReminderKey,
  type ReminderTitle,
  reminderKeyOf,
} from './calendar_service.ts';

/** The viewer's reminders for titles that have not arrived yet. Changes never reject. */
export class Reminders extends ChangeNotifier {
  #chosen: ReadonlyMap<string, boolean> = new Map();
  /** Aborted by a reset, so that a late answer is not kept for the next profile. */
  #lifetime = new AbortController();

  constructor(
    private readonly service: Pick<
      CalendarService,
      'postReminder' | 'deleteReminder' | 'fetchReminderStatus'
    >,
    private readonly viewer: () => Viewer | null,
    /** Tells the viewer, who may have left the screen, that a change did not hold. */
    private readonly onRefused: () => void,
  ) {
    super();
  }

  /**
   * What the viewer has set or cleared since the start, by `reminderKeyOf`. It wins over the calendar's
   * events, where a title can also be listed for another reason than its reminder.
   */
  get chosen() {
    return this.#chosen;
  }

  /** Resolves to whether the reminder is now set. */
  set(title: ReminderTitle) {
    return this.#change(title, true, () => this.service.postReminder(title));
  }

  /** Resolves to whether the reminder is now gone. */
  clear(title: ReminderKey) {
    return this.#change(title, false, () => this.service.deleteReminder(title).then(() => true));
  }

  /** Rejects with a `Failure`. */
  async fetchStatus(title: ReminderKey) {
    const key = reminderKeyOf(title);
    const chosen = this.#chosen.get(key);
    const isOn = await this.service.fetchReminderStatus(title);
    // Another device may have changed it since. What the viewer has chosen during the request is newer.
    if (chosen !== undefined && chosen === this.#chosen.get(key)) this.#keep(title, isOn);
    return isOn;
  }

  reset() {
    this.#lifetime.abort();
    this.#lifetime = new AbortController();
    this.#chosen = new Map();
    this.notifyListeners();
  }

  async #change(title: ReminderKey, isOn: boolean, send: () => Promise<boolean>) {
    const { signal } = this.#lifetime;
    const isSameViewer = rememberViewer(this.viewer);
    const isDone = (await send().catch(ignoreExpectedFailure)) ?? false;
    // The reset for another profile comes after those of other features.
    if (signal.aborted || !isSameViewer()) return isDone;
    if (isDone) this.#keep(title, isOn);
    else this.onRefused();
    return isDone;
  }

  #keep(title: ReminderKey, isOn: boolean) {
    this.#chosen = new Map(this.#chosen).set(reminderKeyOf(title), isOn);
    this.notifyListeners();
  }
}
