import { startOfDay, startOfMonth, startOfWeek } from '#core/days.ts';
import { timeOf } from '#features/metadata';
import type { CalendarEvent } from './calendar_event.ts';
import { type CalendarZone, calendarClock } from './calendar_zone.ts';
import { HOUR_MS, isRelease } from './event_state.ts';

export const CALENDAR_FILTERS = ['all', 'sports', 'vod'] as const;
export type CalendarFilter = (typeof CALENDAR_FILTERS)[number];

/** Keyed by local midnight. */
export type EventsByDay = ReadonlyMap<number, readonly CalendarEvent[]>;

/** The one day, as local midnight, that an event's heading, countdown and date all refer to. */
export function eventDay(event: CalendarEvent, zone: CalendarZone) {
  const dated = isRelease(event) ? timeOf(event.eventDateText.slice(0, 10)) : null;
  return dated ?? calendarClock(event.eventDate, zone).day;
}

/** Calendar days from today. Rounding absorbs the days on which clocks change. */
export const daysUntil = (day: number, now: number) => Math.round((day - startOfDay(now)) / (24 * HOUR_MS));

export function applyCalendarFilter(events: readonly CalendarEvent[], filter: CalendarFilter) {
  if (filter === 'all') return events;
  return events.filter((event) => (filter === 'sports' ? event.eventType === 'match' : isRelease(event)));
}

/** Days keep the order of the events. Within a day, recommendations come last. */
export function groupEventsByDay(events: readonly CalendarEvent[], zone: CalendarZone): EventsByDay {
  const days = new Map<number, CalendarEvent[]>();
  for (const event of events) {
    const day = eventDay(event, zone);
    days.set(day, [...(days.get(day) ?? []), event]);
  }
  const rank = ({ metadata }: CalendarEvent) => Number(metadata.source === 'recommendation');
  for (const list of days.values()) list.sort((a, b) => rank(a) - rank(b) || a.eventDate - b.eventDate);
  return days;
}

/** The whole weeks, from Monday, that cover the month. */
export function monthGridDays(month: number) {
  const start = startOfWeek(startOfMonth(month));
  const weeks = Math.ceil(daysUntil(startOfMonth(month, 1), start) / 7);
  return Array.from({ length: weeks * 7 }, (_, index) => startOfDay(start, index));
}
