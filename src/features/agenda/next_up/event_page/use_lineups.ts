import { useEffect, useState } from 'react';
import { useAgenda } from '../../agenda_services.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { HOUR_MS } from '../../data/calendar/event_state.ts';
import { type Lineups, LineupsLoader } from '../../data/calendar/lineups.ts';

/** From this long before kick-off, the page says that line-ups are still missing. */
const EXPECTED_MS = 25 * HOUR_MS;

/** `lineups` is null while they load. Only matches have any. */
export function useLineups({ id, eventType, eventDate }: CalendarEvent) {
  const { http } = useAgenda();
  const [loader] = useState(() => new LineupsLoader(http));
  const [lineups, setLineups] = useState<Lineups | null>(null);
  const isMatch = eventType === 'match';
  useEffect(() => {
    if (isMatch) void loader.loadLineups(id).then(setLineups);
  }, [loader, id, isMatch]);
  const shouldShowLineups =
    isMatch && (!lineups || lineups.available || eventDate - Date.now() < EXPECTED_MS);
  return { lineups, shouldShowLineups };
}
