import { startOfDay } from '#core/days.ts';
import { eventDay } from '../days.ts';
import type { CalendarEvent } from './calendar_event.ts';
import type { CalendarZone } from './calendar_zone.ts';

/**
 * The events of an answer that lacks titles, with the films and episodes still to come that the device knows and the viewer
 * still follows. `followed` says how their ids begin.
 */
export function withKnownTitles(
  answered: readonly CalendarEvent[],
  known: readonly CalendarEvent[],
  followed: readonly string[],
  zone: CalendarZone,
): readonly CalendarEvent[] {
  const answers = new Map(answered.map((event) => [event.id, event]));
  const isKept = (event: CalendarEvent) =>
    followed.some((start) => `${event.id}-`.startsWith(`${start}-`)) &&
    !answers.get(event.id)?.hasNotified &&
    eventDay(event, zone) >= startOfDay(Date.now());
  const kept = new Map(known.filter(isKept).map((event) => [event.id, event]));
  const merged = answered.filter(({ id }) => !kept.has(id));
  for (const event of kept.values()) {
    const next = merged.findIndex(({ eventDate }) => eventDate > event.eventDate);
    merged.splice(next < 0 ? merged.length : next, 0, event);
  }
  return merged;
}
