import { HOUR_MS } from '#core/days.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { useLineups } from '../../match/use_lineups.ts';

/** From this long before kick-off, the page says that line-ups are still missing. */
const EXPECTED_MS = 25 * HOUR_MS;

/** `lineups` is null while they load. Only matches have any. */
export function useEventLineups({ id, eventType, eventDate }: CalendarEvent) {
  const isMatch = eventType === 'match';
  const lineups = useLineups(isMatch ? id : null);
  const shouldShowLineups =
    isMatch && (!lineups || lineups.available || eventDate - Date.now() < EXPECTED_MS);
  return { lineups, shouldShowLineups };
}
