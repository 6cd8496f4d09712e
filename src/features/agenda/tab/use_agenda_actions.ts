import { useKit } from '#kit/kit_services.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAgenda } from '../agenda_services.ts';
import { useEventPlayback } from '../cards/use_event_playback.ts';
import type { AgendaPeriod } from '../data/agenda_store.ts';
import { followForEntry } from '../data/event_presentation.ts';
import type { AgendaEntry, FollowEntity } from '../data/records.ts';
import { openFollowPicker, openMatchDetailPage, showFollowConfirmSheet } from '../pages.ts';
import type { AgendaActions } from './agenda_model.ts';
import { useAgendaLoading } from './use_agenda_loading.ts';
import { useOpenAgendaTitle } from './use_agenda_titles.ts';

export function useAgendaActions(period: AgendaPeriod): AgendaActions {
  const screen = useScreen();
  const { isTvDevice } = useKit().device;
  const { agendaStore, agendaLinks, followEditor } = useAgenda();
  const { reload } = useAgendaLoading(period);
  const { watchEvent } = useEventPlayback();

  const reloadAfter = (closed: Promise<unknown>) =>
    void closed.then(() => (screen.isMounted() ? reload() : undefined));
  const openFollowSettings = (follow: FollowEntity) => reloadAfter(showFollowConfirmSheet(screen, follow));
  const openFollowAlerts = (entry: AgendaEntry) => {
    const follow = followForEntry(entry, agendaStore.follows);
    if (follow) openFollowSettings(follow);
  };
  return {
    reload,
    openFollowSettings,
    openFollowAlerts,
    openFollowPicker: () => reloadAfter(openFollowPicker(screen)),
    openFavouriteSeries: isTvDevice ? undefined : () => reloadAfter(agendaLinks.openFavouriteSeries(screen)),
    openCalendarAgendaItem: useOpenAgendaTitle(),
    async followPicks(picks) {
      await followEditor.followAll(picks);
      await reload();
    },
    onAgendaEntryTap(entry) {
      if ((isTvDevice || entry.event.status === 'live') && watchEvent(entry.event)) return;
      if (isTvDevice) openFollowAlerts(entry);
      else void openMatchDetailPage(screen, { entry, onFollowAlerts: () => openFollowAlerts(entry) });
    },
  };
}
