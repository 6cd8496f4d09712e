/*
 * Supplies the television agenda with its sections, filters and status. Loading runs in rounds:
 * `useLoadRound` starts one and tells when both the agenda and the calendar have answered. Each
 * round, like each filter, gets a fresh `FrozenOrder`, through which the grouped rows pass on
 * every update. Between rounds the store may load again, for live matches or an uploaded guide,
 * without a new round.
 */
import { useEffect, useMemo, useState } from 'react';
import { startOfDay } from '#core/days.ts';
import type { DeviceEpg } from '#features/live';
import { servicesHook } from '#kit/services_context.ts';
import { useMinuteClock } from '#kit/use_minute_clock.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useCalendar } from '../../calendar/calendar_services.ts';
import { agendaFilterOptions, groupAgendaSections } from '../data/agenda_sections.ts';
import { AGENDA_FRESH_MS } from '../data/agenda_store.ts';
import { isLiveOrNear } from '../data/event_presentation.ts';
import { agendaEntries } from '../data/records.ts';
import { useMatchedAgenda, useSports } from '../sports_services.ts';
import { useAgendaTitles } from '../use_agenda_titles.ts';
import { useLiveTick } from '../use_live_tick.ts';
import { FrozenOrder } from './frozen_order.ts';

const MOST_FILTERS = 5;

const useDeviceGuide = servicesHook<{ readonly deviceEpg: DeviceEpg }>();

/** The rows of the television's agenda, and their loading. */
export function useTvAgenda(isActive: boolean) {
  const { agendaStore: store } = useSports();
  const now = useMinuteClock(isActive);
  const agenda = useMatchedAgenda(useNotifier(store, () => store.agenda));
  const hasFailed = useNotifier(store, () => store.failed);
  const titles = useAgendaTitles(now);
  // `now` changes every minute but `startOfDay(now)` only once a day, so the clock starts a new
  // round just at the change of day.
  const { round, isComplete, reload } = useLoadRound(isActive, startOfDay(now));

  const entries = useMemo(() => agendaEntries(agenda), [agenda]);
  const options = agenda ? agendaFilterOptions(entries, titles) : [];
  const [chosenFilter, setFilter] = useState<string | null>(null);
  const filter = chosenFilter !== null && options.includes(chosenFilter) ? chosenFilter : null;
  // Setting state while rendering makes React render again at once. `filter` is already null in
  // this pass, and in the next both are null, so it does not loop. Without an agenda there are no
  // options, which drops the filter as well.
  if (filter !== chosenFilter) setFilter(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each round and each filter starts a new order
  const order = useMemo(() => new FrozenOrder(), [round, filter]);
  const sections = useMemo(
    () => order.freezeAgendaOrder(groupAgendaSections(entries, now, titles, filter), isComplete),
    [order, entries, now, titles, filter, isComplete],
  );

  useLiveTick(isActive, () => {
    // Rows without an entry, such as calendar titles, have no event and are skipped. Only rows
    // that pass the filter are looked at.
    const events = sections.flatMap(({ items }) => items.flatMap(({ entry }) => entry?.event ?? []));
    if (events.some(isLiveOrNear)) void store.loadAgenda();
  });

  // A filter that leaves no rows is not an empty agenda; the status stays `ready` and the filters
  // can still be changed.
  const isEmpty = sections.length === 0 && filter === null;
  const pending = hasFailed && !agenda ? 'failed' : 'loading';
  // Rows are shown as soon as there are some, even during a round. An agenda without rows stays
  // `loading` until the round is complete, and only then becomes `empty`. A failed reload does not
  // hide an agenda that is still held.
  const status = !agenda || (isEmpty && !isComplete) ? pending : isEmpty ? 'empty' : 'ready';
  const filters = tvAgendaFilterChoices(options, filter);
  return { status, sections, isComplete, now, filter, filters, setFilter, reload } as const;
}

/** Null stands for "all". Series and films always get their places, and so does the chosen filter. */
function tvAgendaFilterChoices(options: readonly string[], filter: string | null) {
  const titles: string[] = options.filter((key) => key === 'series' || key === 'movies');
  const sports = options.filter((key) => !titles.includes(key));
  // With six sports, series and films, 5 - 2 = 3 sports are kept, which makes five keys. The
  // leading null is not counted.
  const keys = [...sports.slice(0, MOST_FILTERS - titles.length), ...titles];
  if (keys.length === 0) return [];
  return [null, ...(filter === null || keys.includes(filter) ? keys : keys.with(-1, filter))];
}

/**
 * A round begins when the tab is opened, the day changes or `reload` is called. It is complete once both the agenda
 * and the calendar have answered.
 */
function useLoadRound(isActive: boolean, day: number) {
  const { agendaStore: store } = useSports();
  const { calendar } = useCalendar();
  const [reloads, setReloads] = useState(0);
  // The object itself identifies the round. Any change makes a new one, so `completed === round`
  // turns false in that same render without a reset.
  const round = useMemo(() => ({ isActive, day, reloads }), [isActive, day, reloads]);
  const [completed, setCompleted] = useState<object | null>(null);
  useEffect(() => {
    // A round of a hidden tab loads nothing and never completes.
    if (!round.isActive) return;
    let isCurrent = true;
    // A calendar that was never updated counts as updated at time 0, and so is forced. One that is
    // loading already is not.
    const force = !calendar.isLoading && Date.now() - (calendar.lastUpdatedAt ?? 0) > AGENDA_FRESH_MS;
    void Promise.all([store.ensureAgenda(), calendar.loadCalendarEvents({ force })]).then(
      () => isCurrent && setCompleted(round),
    );
    return () => {
      // A late answer to a replaced round must not complete anything.
      isCurrent = false;
    };
  }, [store, calendar, round]);

  // Another playlist or profile empties the store.
  const isIdle = useNotifier(
    store,
    () => !store.agenda && !store.isLoading && !store.failed && !store.unavailable,
  );
  useEffect(() => {
    // Acts only when the store turns idle. The higher count makes a new round, whose effect loads
    // for the new playlist or profile.
    if (isIdle) setReloads((count) => count + 1);
  }, [isIdle]);

  // The backend finds more channels once it has the guide that this device collects.
  const { deviceEpg } = useDeviceGuide();
  // Starts from the present count, so uploads made earlier cause no load. Notifications that leave
  // the count as it was are ignored.
  useEffect(() => {
    let seen = deviceEpg.uploadCount;
    return deviceEpg.subscribe(() => {
      if (deviceEpg.uploadCount > seen && store.agenda) void store.loadAgenda();
      seen = deviceEpg.uploadCount;
    });
  }, [deviceEpg, store]);

  function reload() {
    // Loads outright, since the new round by itself only calls `ensureAgenda`.
    void store.loadAgenda();
    setReloads((count) => count + 1);
  }
  return { round, isComplete: completed === round, reload };
}
