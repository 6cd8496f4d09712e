/*
 * Chooses what the agenda tab shows: Next Up, the empty state, or the layout for a television, a
 * wide window or a narrow one. The window width decides the period, and the period selects which
 * agenda of the store is loaded, watched and drawn. `useAgendaContent` joins that agenda with the
 * calendar's titles into one model that all the layouts share. Loading follows from the tab
 * becoming active, the period changing or the store being emptied.
 */
import { useEffect, useEffectEvent, useMemo } from 'react';
import type { InteractionService } from '#core/services/interaction_service.ts';
import { useMetadata } from '#features/metadata';
import { useKit } from '#kit/kit_services.ts';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { servicesHook } from '#kit/services_context.ts';
import { useMinuteClock } from '#kit/use_minute_clock.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useCalendar } from '../../calendar/calendar_services.ts';
import { NextUpScreen } from '../../calendar/pages.ts';
import { groupAgendaSections } from '../data/agenda_sections.ts';
import type { AgendaPeriod } from '../data/agenda_store.ts';
import { agendaSuggestionItems } from '../data/calendar_agenda_item.ts';
import { agendaEntries } from '../data/records.ts';
import { useMatchedAgenda, useSports } from '../sports_services.ts';
import { useAgendaLoading, useAgendaTick } from '../use_agenda_loading.ts';
import { useAgendaTitles } from '../use_agenda_titles.ts';
import { AgendaEmptyState } from './agenda_empty_state.tsx';
import { AgendaListLayout } from './agenda_list_layout.tsx';
import type { AgendaContent } from './agenda_model.ts';
import { AgendaTvLayout } from './agenda_tv_layout.tsx';
import { useAgendaActions } from './use_agenda_actions.ts';
import { WideAgendaView } from './wide_agenda_view.tsx';

const useTracking = servicesHook<{ readonly interactions: InteractionService }>();

/** From this window width on, the agenda is a calendar in three panes. */
const WIDE_AGENDA_WIDTH = 1100;

/** The agenda tab. It shows Next Up while the backend offers no agenda. */
export function AgendaScreen({ isActive }: { isActive: boolean }) {
  const { agendaStore } = useSports();
  const { interactions } = useTracking();
  const { isTvDevice } = useKit().device;
  // A television never counts as wide, whatever its width. A touch window of 1100 loads a month,
  // one of 1099 a week, and a television of 1920 a week.
  const isWide = useWindowSize().width >= WIDE_AGENDA_WIDTH && !isTvDevice;
  const period = isWide ? 'month' : 'week';
  const { loadStale } = useAgendaLoading(period);
  const showsNextUp = useNotifier(agendaStore, (store) => !store.isOffered || store.hasNeverAnswered);
  // Another playlist or profile leaves the agenda idle.
  const isIdle = useNotifier(agendaStore, (store) => store.stateOf(period).kind === 'idle');
  // An effect event sees the latest `loadStale` without being a dependency, so a new function
  // identity does not start another load.
  const load = useEffectEvent(() => void loadStale());
  // biome-ignore lint/correctness/useExhaustiveDependencies: another period, or an emptied store, has to be loaded
  useEffect(() => {
    // A hidden tab loads nothing. When it is opened, `isActive` changes and the effect catches up.
    if (isActive) load();
  }, [isActive, period, isIdle]);
  useEffect(() => {
    // Next Up is not counted as a view of the agenda. If the agenda takes its place later, the
    // view is reported then.
    if (isActive && !showsNextUp) interactions.trackScreenView('agenda');
  }, [interactions, isActive, showsNextUp]);
  const content = useAgendaContent(isActive, period);
  useAgendaTick(
    isActive,
    period,
    content.entries.map(({ event }) => event),
  );
  const layout = { content, actions: useAgendaActions(period) };
  // The order matters: Next Up wins over any content, and the empty state is shared by all
  // devices. The statuses `loading` and `failed` fall through, so each layout has to handle them.
  if (showsNextUp) return <NextUpScreen isActive={isActive} onReload={load} />;
  if (content.status === 'empty') return <AgendaEmptyState {...layout} />;
  if (isTvDevice) return <AgendaTvLayout {...layout} />;
  return isWide ? <WideAgendaView {...layout} /> : <AgendaListLayout {...layout} />;
}

function useAgendaContent(isActive: boolean, period: AgendaPeriod): AgendaContent {
  const { agendaStore } = useSports();
  const { calendar } = useCalendar();
  const { artworkUrls } = useMetadata();
  const agendaStatus = useNotifier(agendaStore, (store) => store.stateOf(period).kind);
  // Loaded is tested before the error, so a calendar that fails after it has loaded still counts
  // as ready.
  const calendarStatus = useNotifier(calendar, ({ isLoaded, error }) =>
    isLoaded ? 'ready' : error ? 'failed' : 'loading',
  );
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const now = useMinuteClock(isActive);
  const agenda = useMatchedAgenda(useNotifier(agendaStore, (store) => store.agendaOf(period)));
  const titles = useAgendaTitles(now);
  return useMemo(() => {
    const entries = agendaEntries(agenda);
    // Titles from the calendar can fill sections too, so an agenda without matches is not empty by
    // itself.
    const isEmpty = agendaStatus === 'ready' && groupAgendaSections(entries, now, titles).length === 0;
    // With nothing to show, the calendar has the last word. While it loads the status is
    // `loading`, if it failed `failed`, and only when it is ready as well does the status become
    // `empty`.
    const status = isEmpty ? calendarStatus : agendaStatus;
    return {
      status: status === 'idle' ? 'loading' : isEmpty && status === 'ready' ? 'empty' : status,
      entries,
      titles,
      suggestions: agenda ? agendaSuggestionItems(agenda.suggestions, titles, artworkUrls, now) : [],
      follows,
      now,
    };
  }, [agendaStatus, calendarStatus, agenda, titles, artworkUrls, follows, now]);
}
