import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import type { CalendarZone } from '../data/calendar/calendar_zone.ts';
import { isRelease } from '../data/calendar/event_state.ts';
import { eventDay } from '../data/days.ts';

export const CALENDAR_FILTERS = ['all', 'sports', 'vod'] as const;
export type CalendarFilter = (typeof CALENDAR_FILTERS)[number];

/** Keyed by local midnight. */
export type EventsByDay = ReadonlyMap<number, readonly CalendarEvent[]>;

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
