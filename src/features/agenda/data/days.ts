import { daysBetween, startOfDay, startOfMonth, startOfWeek } from '#core/days.ts';
import { timeOf } from '#core/read_values.ts';
import type { CalendarEvent } from './calendar/calendar_event.ts';
import { type CalendarZone, calendarClock } from './calendar/calendar_zone.ts';
import { isRelease } from './calendar/event_state.ts';

/** In the order shown. */
export const AGENDA_BUCKET_KEYS = [
  'today',
  'tonight',
  'tomorrow',
  'this_week',
  'this_weekend',
  'later',
] as const;
export type AgendaBucketKey = (typeof AGENDA_BUCKET_KEYS)[number];

const EVENING_HOUR = 18;
const MORNING_HOUR = 5;
const LATE_AFTERNOON_HOUR = 17;

/** The small hours belong to the evening before. */
export const isNightTime = (time: number) => new Date(time).getHours() < MORNING_HOUR;

/** Until the late afternoon, what begins in the next hours is not "tonight". */
export function isDaytime(time: number) {
  const hour = new Date(time).getHours();
  return hour >= MORNING_HOUR && hour < LATE_AFTERNOON_HOUR;
}

const eveningDay = (time: number) => startOfDay(time, isNightTime(time) ? -1 : 0);

/** Whether both belong to the same day, whose small hours are those of the next one. */
export const isSameEvening = (a: number, b: number) => eveningDay(a) === eveningDay(b);

export function agendaBucketKey(time: number, now: number): AgendaBucketKey {
  const isLate = isNightTime(time) || new Date(time).getHours() >= EVENING_HOUR;
  if (isLate && eveningDay(time) === eveningDay(now)) return 'tonight';
  const day = startOfDay(time);
  if (day <= startOfDay(now)) return 'today';
  if (day === startOfDay(now, 1)) return 'tomorrow';
  const monday = startOfWeek(now);
  if (day < startOfDay(monday, 5)) return 'this_week';
  return day < startOfDay(monday, 7) ? 'this_weekend' : 'later';
}

/** Rows of these sections name their day. */
export const isMultiDaySection = (key: AgendaBucketKey) => AGENDA_BUCKET_KEYS.indexOf(key) > 2;

/** The one day, as local midnight, that an event's heading, countdown and date all refer to. */
export function eventDay(event: CalendarEvent, zone: CalendarZone) {
  const dated = isRelease(event) ? timeOf(event.eventDateText.slice(0, 10)) : null;
  return dated ?? calendarClock(event.eventDate, zone).day;
}

/** The whole weeks, from Monday, that cover the month. */
export function monthGridDays(month: number) {
  const start = startOfWeek(startOfMonth(month));
  const weeks = Math.ceil(daysBetween(start, startOfMonth(month, 1)) / 7);
  return Array.from({ length: weeks * 7 }, (_, index) => startOfDay(start, index));
}
