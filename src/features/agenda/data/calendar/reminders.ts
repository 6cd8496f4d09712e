import { ChangeNotifier } from '#core/change_notifier.ts';
import {
  type CalendarService,
  type ReminderKey,
  type ReminderTitle,
  reminderKeyOf,
} from './calendar_service.ts';

/** The viewer's reminders for titles that have not arrived yet. Every request rejects with a `Failure`. */
export class Reminders extends ChangeNotifier {
  #chosen: ReadonlyMap<string, boolean> = new Map();
  /** Aborted by a reset, so that a late answer is not kept for the next profile. */
  #lifetime = new AbortController();

  constructor(
    private readonly service: Pick<
      CalendarService,
      'postReminder' | 'deleteReminder' | 'fetchReminderStatus'
    >,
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

  /** Returns whether the reminder is now set. */
  async set(title: ReminderTitle) {
    const { signal } = this.#lifetime;
    const isOn = await this.service.postReminder(title);
    if (!signal.aborted) this.#keep(title, isOn);
    return isOn;
  }

  async clear(title: ReminderKey) {
    const { signal } = this.#lifetime;
    await this.service.deleteReminder(title);
    if (!signal.aborted) this.#keep(title, false);
  }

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

  #keep(title: ReminderKey, isOn: boolean) {
    this.#chosen = new Map(this.#chosen).set(reminderKeyOf(title), isOn);
    this.notifyListeners();
  }
}
