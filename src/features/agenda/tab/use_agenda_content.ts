import { useMemo } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { useMetadata } from '#features/metadata';
import { useNotifier } from '#kit/use_notifier.ts';
import { useNow } from '#kit/use_now.ts';
import { useAgenda, useMatchedEntries } from '../agenda_services.ts';
import type { AgendaPeriod } from '../data/agenda_store.ts';
import { agendaSuggestionItems } from '../data/calendar_agenda_item.ts';
import type { AgendaContent } from './agenda_model.ts';
import { groupAgendaSections } from './agenda_sections.ts';
import { useAgendaTitles } from './use_agenda_titles.ts';

/** The agenda with its channels and titles, and whether that is all there is. */
export function useAgendaContent(period: AgendaPeriod): AgendaContent {
  const { agendaStore, calendar } = useAgenda();
  const { artworkUrls } = useMetadata();
  const agendaStatus = useNotifier(agendaStore, (store) => store.stateOf(period).kind);
  const calendarStatus = useNotifier(calendar, ({ isLoaded, error }) =>
    isLoaded ? 'ready' : error ? 'failed' : 'loading',
  );
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const now = useNow(MINUTE_MS);
  const agenda = useNotifier(agendaStore, (store) => store.agendaOf(period));
  const entries = useMatchedEntries(agenda);
  const titles = useAgendaTitles(now);
  return useMemo(() => {
    const isEmpty = agendaStatus === 'ready' && groupAgendaSections(entries, now, titles).length === 0;
    const status = isEmpty ? calendarStatus : agendaStatus;
    return {
      status: status === 'idle' ? 'loading' : isEmpty && status === 'ready' ? 'empty' : status,
      entries,
      titles,
      suggestions: agenda ? agendaSuggestionItems(agenda.suggestions, titles, artworkUrls, now) : [],
      follows,
      now,
    };
  }, [agendaStatus, calendarStatus, agenda, entries, titles, artworkUrls, follows, now]);
}
