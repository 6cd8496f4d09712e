import { useEffect, useState } from 'react';
import { useAgenda } from '../agenda_services.ts';
import { type Lineups, LineupsLoader } from '../data/calendar/lineups.ts';

/** Null while they load, and for a match that is not in the calendar. */
export function useLineups(calendarId: string | null) {
  const { http } = useAgenda();
  const [loader] = useState(() => new LineupsLoader(http));
  const [lineups, setLineups] = useState<Lineups | null>(null);
  useEffect(() => {
    if (calendarId) void loader.loadLineups(calendarId).then(setLineups);
  }, [loader, calendarId]);
  return lineups;
}
