import { useEffect, useMemo } from 'react';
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
import { agendaSuggestionItems } from '../data/calendar_agenda_item.ts';
import { isLiveOrNear } from '../data/event_presentation.ts';
import { agendaEntries } from '../data/records.ts';
import { useMatchedAgenda, useSports } from '../sports_services.ts';
import { useAgendaTitles } from '../use_agenda_titles.ts';
import { useLiveTick } from '../use_live_tick.ts';
import { AgendaEmptyState } from './agenda_empty_state.tsx';
import { AgendaListLayout } from './agenda_list_layout.tsx';
import type { AgendaContent } from './agenda_model.ts';
import { WIDE_AGENDA_WIDTH } from './agenda_tab_provider.ts';
import { AgendaTvLayout } from './agenda_tv_layout.tsx';
import { useAgendaActions } from './use_agenda_actions.ts';
import { WideAgendaView } from './wide_agenda_view.tsx';

const useTracking = servicesHook<{ readonly interactions: InteractionService }>();

/** The agenda tab. It shows Next Up while the backend offers no agenda. */
export function AgendaScreen({ isActive }: { isActive: boolean }) {
  const { agendaTab } = useSports();
  const { interactions } = useTracking();
  const showsNextUp = useNotifier(agendaTab, (tab) => tab.showsNextUp);
  // Another playlist or profile leaves the agenda idle.
  const isIdle = useNotifier(agendaTab, (tab) => tab.state.kind === 'idle');
  const hasFailed = useNotifier(agendaTab, (tab) => tab.state.kind === 'failed');
  const isWide = useWindowSize().width >= WIDE_AGENDA_WIDTH;
  useEffect(() => {
    if (isActive && isIdle) void agendaTab.loadIfStale();
  }, [agendaTab, isActive, isIdle]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a wide window needs more days
  useEffect(() => {
    if (isActive) void agendaTab.loadIfStale();
  }, [agendaTab, isActive, isWide]);
  useLiveTick(isActive && hasFailed, () => void agendaTab.loadIfStale());
  useEffect(() => {
    if (isActive && !showsNextUp) interactions.trackScreenView('agenda');
  }, [interactions, isActive, showsNextUp]);
  return showsNextUp ? (
    <NextUpScreen isActive={isActive} onReload={() => void agendaTab.loadIfStale()} />
  ) : (
    <AgendaView isActive={isActive} isWide={isWide} />
  );
}

function AgendaView({ isActive, isWide }: { isActive: boolean; isWide: boolean }) {
  const { isTvDevice } = useKit().device;
  const content = useAgendaContent(isActive);
  const layout = { content, actions: useAgendaActions() };
  const { agendaTab } = useSports();
  // Scores go on while the tab stays open.
  useLiveTick(isActive, () => {
    if (content.entries.some(({ event }) => isLiveOrNear(event))) void agendaTab.loadIfStale();
  });
  const isCalendarComing = useNotifier(
    useCalendar().calendar,
    (calendar) => calendar.isLoading && !calendar.isLoaded,
  );
  const { status, entries, now, titles } = content;
  if (status === 'ready' && groupAgendaSections(entries, now, titles).length === 0) {
    if (!isCalendarComing) return <AgendaEmptyState {...layout} />;
    layout.content = { ...content, status: 'loading' };
  }
  if (isTvDevice) return <AgendaTvLayout {...layout} />;
  return isWide ? <WideAgendaView {...layout} /> : <AgendaListLayout {...layout} />;
}

function useAgendaContent(isActive: boolean): AgendaContent {
  const { agendaTab, agendaStore } = useSports();
  const { artworkUrls } = useMetadata();
  const state = useNotifier(agendaTab, (tab) => tab.state);
  const follows = useNotifier(agendaStore, (store) => store.follows);
  const now = useMinuteClock(isActive);
  const agenda = useMatchedAgenda(state.kind === 'ready' ? state.value : null);
  const titles = useAgendaTitles(now);
  const status = state.kind === 'idle' ? 'loading' : state.kind;
  return useMemo(
    () => ({
      status,
      entries: agendaEntries(agenda),
      titles,
      suggestions:
        status === 'loading'
          ? []
          : agendaSuggestionItems(agenda?.suggestions ?? [], titles, artworkUrls, now),
      follows,
      now,
    }),
    [status, agenda, titles, artworkUrls, follows, now],
  );
}
