import { useEffect } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import type { AgendaPeriod } from '../data/agenda_store.ts';
import { isLiveOrNear } from '../data/event_presentation.ts';
import { useLiveTick } from '../use_live_tick.ts';

/** Loads what an agenda shows: the matches, the follows, and the calendar with its films and series. */
export function useAgendaLoading(period: AgendaPeriod) {
  const { agendaStore, calendar } = useAgenda();
  return {
    loadStale: () => Promise.all([agendaStore.ensureAgenda(period), calendar.refreshIfStale()]),
    reload: () => Promise.all([agendaStore.loadAgenda(period), calendar.loadCalendarEvents({ force: true })]),
  };
}

/** Every minute while the agenda is open, brings new scores and tries again after a failure. */
export function useAgendaTick(isActive: boolean, period: AgendaPeriod) {
  const { agendaStore } = useAgenda();
  const hasFailed = useNotifier(agendaStore, (store) => store.stateOf(period).kind === 'failed');
  useEffect(() => (isActive ? agendaStore.show() : undefined), [isActive, agendaStore]);
  useLiveTick(isActive, () => {
    const entries = agendaStore.agendaOf(period)?.entries ?? [];
    if (hasFailed || entries.some(({ event }) => isLiveOrNear(event))) void agendaStore.loadAgenda(period);
  });
}
