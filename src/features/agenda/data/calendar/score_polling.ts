import { HOUR_MS, MINUTE_MS } from '#core/days.ts';
import type { CalendarEvent } from './calendar_event.ts';
import { isFinished, isRunning } from './event_state.ts';

const IMMINENT_MS = 2 * HOUR_MS;
const POLL_RUNNING_MS = MINUTE_MS;
const POLL_IMMINENT_MS = 15 * MINUTE_MS;

interface PolledCalendar {
  readonly events: readonly CalendarEvent[];
  readonly isDisposed: boolean;
  loadCalendarEvents(options: { force: boolean }): Promise<void>;
}

/** Loads the calendar again and again while a match is running or about to start. */
export class ScorePolling {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #screens = 0;

  constructor(private readonly calendar: PolledCalendar) {}

  /** Called by a screen that shows scores. Polling ends when the last of them calls the returned function. */
  hold() {
    this.#screens++;
    return () => {
      if (--this.#screens === 0) this.stop();
    };
  }

  /** Starts polling unless no match is close. It stops by itself after the last one. */
  ensure() {
    const delayMs = pollDelayMs(this.calendar.events);
    if (this.#timer !== undefined || delayMs === null || this.calendar.isDisposed) return;
    const timer = setTimeout(async () => {
      await this.calendar.loadCalendarEvents({ force: true });
      if (this.#timer !== timer) return;
      this.#timer = undefined;
      this.ensure();
    }, delayMs);
    this.#timer = timer;
  }

  stop() {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}

function pollDelayMs(events: readonly CalendarEvent[], now = Date.now()) {
  if (events.some((event) => isRunning(event, now))) return POLL_RUNNING_MS;
  const kickoffs = events
    .filter((event) => event.eventType === 'match' && !isFinished(event, now))
    .map(({ eventDate }) => eventDate - now);
  const nextMs = Math.min(...kickoffs);
  return nextMs < IMMINENT_MS ? Math.max(POLL_RUNNING_MS, Math.min(POLL_IMMINENT_MS, nextMs)) : null;
}
