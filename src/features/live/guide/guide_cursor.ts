import { ChangeNotifier } from '#core/change_notifier.ts';
import { DAY_MS, HOUR_MS, isYoungerThan, MINUTE_MS } from '#core/days.ts';
import type { Programme } from '#features/catalogue';
import type { GuideWindow } from './time_axis.ts';

const HALF_HOUR_MS = 30 * MINUTE_MS;
export const TV_GUIDE_MINUTES = 150;
const SHOWN_MS = TV_GUIDE_MINUTES * MINUTE_MS;
/** The least amount of the past that the window includes. */
const PAST_MS = 15 * MINUTE_MS;
const MOST_AHEAD_MS = DAY_MS;
const MOST_BACK_MS = MOST_AHEAD_MS + HALF_HOUR_MS;
/** Who looks ahead in the evening wants to see the present on the next day. */
const HELD_MS = HOUR_MS;

interface GuideView {
  readonly window: GuideWindow;
  /** The time that the cursor is on. */
  readonly time: number;
}

/** The time position of the cursor in the television's guide. */
export class GuideCursor extends ChangeNotifier {
  #view: GuideView;
  /** The cursor stays on the present until the viewer moves it. */
  #isAtPresent = true;
  /** When the viewer last pressed a key in a window that they had moved. Without one it follows the clock. */
  #movedAt: number | null = null;

  constructor(now: number) {
    super();
    this.#view = { window: windowFrom(windowStartAt(now)), time: now };
  }

  get view() {
    return this.#view;
  }

  followClock(now: number) {
    if (this.#movedAt !== null && !isYoungerThan(HELD_MS, this.#movedAt, now)) this.returnToNow(now);
    const { window, time } = this.#view;
    const start = this.#movedAt === null ? windowStartAt(now) : window.start;
    if (time < start) this.#isAtPresent = true;
    this.#show(start, this.#isAtPresent ? now : time);
  }

  /** Moves to the next programme, or by half an hour when none is known. */
  moveForward(programme: Programme | null, now: number) {
    const { window, time } = this.#view;
    const end = +(programme?.endTime ?? 0);
    let target = end > time ? end : time + HALF_HOUR_MS;
    let { start } = window;
    while (target >= start + SHOWN_MS) {
      if (!isAllowed(start + HALF_HOUR_MS, now)) {
        target = start + SHOWN_MS - MINUTE_MS;
        break;
      }
      start += HALF_HOUR_MS;
    }
    this.#moveTo(start, target, now);
  }

  /** Moves to the previous programme. Returns false when there is no earlier time to show. */
  moveBack(programme: Programme | null, now: number) {
    const { window, time } = this.#view;
    const target = programme?.startTime ? +programme.startTime - MINUTE_MS : time - HALF_HOUR_MS;
    let { start } = window;
    while (target < start && isAllowed(start - HALF_HOUR_MS, now)) start -= HALF_HOUR_MS;
    if (target < start && time <= start) return false;
    this.#moveTo(start, Math.max(start, target), now);
    return true;
  }

  /** Returns false when the window already shows the present. */
  returnToNow(now: number) {
    if (this.#movedAt === null) return false;
    this.#movedAt = null;
    this.#isAtPresent = true;
    this.#show(windowStartAt(now), now);
    return true;
  }

  #moveTo(start: number, time: number, now: number) {
    this.#isAtPresent = false;
    if (this.#movedAt !== null || start !== this.#view.window.start) this.#movedAt = now;
    this.#show(start, time);
  }

  #show(start: number, time: number) {
    const shown = this.#view;
    const isSameWindow = start === shown.window.start;
    if (isSameWindow && time === shown.time) return;
    // A new window object re-renders every row, so an unchanged one is reused.
    this.#view = { window: isSameWindow ? shown.window : windowFrom(start), time };
    this.notifyListeners();
  }
}

const isAllowed = (start: number, now: number) => start > now - MOST_BACK_MS && start < now + MOST_AHEAD_MS;

const windowFrom = (start: number): GuideWindow => ({ start, end: start + SHOWN_MS });

/** Rounds the time of fifteen minutes ago down to a half hour. */
function windowStartAt(now: number) {
  const start = now - PAST_MS;
  // Setting the minutes of a date would go back an hour while the clock repeats one.
  return start - (start % MINUTE_MS) - (new Date(start).getMinutes() % 30) * MINUTE_MS;
}
