import { useEffect, useMemo, useState } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { useCatalogue } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNow } from '#kit/use_now.ts';
import { useAgenda, useMatchedEvent } from '../agenda_services.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { agendaIdOf, calendarIdOf, matchOfCalendar } from '../data/calendar/calendar_match.ts';
import type { MatchedEvent } from '../data/channels/where_to_watch.ts';
import { type AgendaEntry, entryOfEvent, type SportsEvent } from '../data/records.ts';
import { useEachMinute } from '../use_each_minute.ts';
import { effectiveMatchEvent, withoutChannels } from './match_presentation.ts';
import { matchWatchOptions } from './watch_options.ts';

/**
 * An event with everything that can be learned about it. The requests wait for `settleMs`, so that moving
 * through a list sends none for the matches passed over.
 */
export function useMatch(given: SportsEvent, settleMs: number) {
  const { matchDetailCache: cache, agendaStore, calendar, playlists } = useAgenda();
  const calendarId = calendarIdOf(given.id);
  const inCalendar =
    useNotifier(calendar, ({ events }) => events.find(({ id }) => id === calendarId)) ?? null;
  // A backend without an agenda knows no more of a match than its calendar says.
  const hasDetails = useNotifier(agendaStore, (store) => store.isOffered) || calendarId === null;
  const playlistId = useNotifier(playlists, (store) => store.activePlaylist?.id);
  const loaded = useNotifier(cache, () => cache.get(given.id));

  // biome-ignore lint/correctness/useExhaustiveDependencies: the cache holds a match once for each playlist
  useEffect(() => {
    if (!hasDetails || cache.isFresh(given.id)) return;
    const request = new AbortController();
    const timer = setTimeout(() => void cache.loadMatchDetail(given.id, request.signal), settleMs);
    return () => {
      clearTimeout(timer);
      request.abort();
    };
  }, [cache, given.id, hasDetails, playlistId, settleMs]);

  useEachMinute((signal) => {
    if (hasDetails && (given.status === 'live' || !cache.isFresh(given.id)))
      void cache.loadMatchDetail(given.id, signal);
  });

  // The playlist can change under an open page, for example from another device.
  const [playlistOf] = useState(() => new WeakMap<SportsEvent, string | undefined>());
  if (!playlistOf.has(given)) playlistOf.set(given, playlistId);
  const isForeign = playlistOf.get(given) !== playlistId;
  const event = useMatchedEvent(
    useMemo(
      () => effectiveMatchEvent(isForeign ? withoutChannels(given) : given, loaded),
      [given, isForeign, loaded],
    ),
  );
  return {
    event,
    detail: loaded?.detail ?? null,
    hasDetails,
    isLoaded: loaded !== null,
    inCalendar,
    options: useWatchOptions(event),
  };
}

export type OpenMatch = ReturnType<typeof useMatch>;

/** Follows the agenda, so that a new score shows while the page of a match is open. */
export function useCurrentEntry(opened: AgendaEntry) {
  const entry = useNotifier(useAgenda().agendaStore, (store) => store.findEntry(opened.event.id));
  // Search opens matches too, and the agenda held by then can be hours older than the entry.
  const [entryAtOpening] = useState(entry);
  return entry && entry !== entryAtOpening ? entry : opened;
}

/** A match of the calendar as the agenda has it, or would have it. Follows both. */
export function useCalendarEntry(opened: CalendarEvent): AgendaEntry {
  const { agendaStore, calendar } = useAgenda();
  const { liveTv } = useCatalogue();
  const event = useNotifier(calendar, ({ events }) => events.find(({ id }) => id === opened.id)) ?? opened;
  const entry = useNotifier(agendaStore, (store) => store.findEntry(agendaIdOf(event)));
  const found = useNotifier(liveTv, (store) =>
    event.streamId === null ? null : store.channelByStreamId(event.streamId),
  );
  const now = useNow(MINUTE_MS);
  const converted = useMemo(() => {
    const name = found && !liveTv.isForAdults(found) ? found.name : null;
    return entryOfEvent(matchOfCalendar(event, name, now));
  }, [event, found, now, liveTv]);
  return entry ?? converted;
}

export function useWatchOptions(event: MatchedEvent) {
  const { liveTv } = useCatalogue();
  useNotifier(liveTv, (store) => store.channels);
  return matchWatchOptions(event, (streamId) => liveTv.channelByStreamId(streamId));
}
