import { useEffect, useState } from 'react';
import { useAgenda } from '../agenda_services.ts';
import { type Lineups, loadLineups } from '../data/calendar/lineups.ts';

/** Null while they load, and for a match that is not in the calendar. */
export function useLineups(calendarId: string | null, settleMs: number) {
  const { http } = useAgenda();
  const [lineups, setLineups] = useState<Lineups | null>(null);
  useEffect(() => {
    if (!calendarId) return;
    const timer = setTimeout(() => void loadLineups(http, calendarId).then(setLineups), settleMs);
    return () => clearTimeout(timer);
  }, [http, calendarId, settleMs]);
  return lineups;
}
