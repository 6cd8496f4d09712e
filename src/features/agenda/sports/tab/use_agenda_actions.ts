/*
 * Builds the callbacks that the agenda's layouts share. Those that open a page or sheet which may
 * change the follows go through `reloadAfter`, which loads the agenda again once it has closed.
 * Follows are looked up in the store at the moment of use.
 */
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useCalendar } from '../../calendar/calendar_services.ts';
import { useEventPlayback } from '../../cards/use_event_playback.ts';
import { followForEntry } from '../data/event_presentation.ts';
import type { AgendaEntry, FollowEntity } from '../data/records.ts';
import { openFollowPicker, openMatchDetailPage, showFollowConfirmSheet } from '../match_pages.ts';
import { useSports } from '../sports_services.ts';
import { openCalendarAgendaItem } from '../use_agenda_titles.ts';
import type { AgendaActions } from './agenda_model.ts';

export function useAgendaActions(): AgendaActions {
  const { t } = useTranslation();
  const screen = useScreen();
  const { isTvDevice } = useKit().device;
  const { agendaTab, agendaStore, agendaLinks } = useSports();
  const { titleLinks } = useCalendar();
  const { watchEvent } = useEventPlayback();

  const reload = () => agendaTab.loadAgendaScreen();
  // Reloads however the page was closed, whether or not anything changed, but not once this screen
  // has been unmounted.
  const reloadAfter = (closed: Promise<unknown>) =>
    void closed.then(() => (screen.isMounted() ? reload() : undefined));
  const openFollowSettings = (follow: FollowEntity) => reloadAfter(showFollowConfirmSheet(screen, follow));
  // Returns undefined for an entry without a follow, so the caller can tell that there is nothing
  // to open.
  const followAlertsOf = (entry: AgendaEntry) => {
    // An open page may call this much later, when the follow's settings have changed.
    const currentFollow = () => followForEntry(entry, agendaStore.follows);
    const open = () => {
      // The follow may have been removed since; then nothing opens.
      const follow = currentFollow();
      if (follow) openFollowSettings(follow);
    };
    return currentFollow() ? open : undefined;
  };
  return {
    reload,
    openFollowSettings,
    followAlertsOf,
    openFollowPicker: () => reloadAfter(openFollowPicker(screen)),
    openFavoriteSeries: isTvDevice ? undefined : () => reloadAfter(agendaLinks.openFavoriteSeries(screen)),
    openCalendarAgendaItem: (item) => void openCalendarAgendaItem(titleLinks, item),
    async followPicks(picks) {
      // The provider loads the agenda before it resolves, so the message comes after that.
      if (!(await agendaTab.followPicks(picks))) showErrorToast(screen, t('discovery.follow.followFailed'));
    },
    onAgendaEntryTap(entry) {
      // A television tries to play any entry, touch devices only live ones. If nothing can be
      // played, a television opens the follow's settings, if there is one, and a touch device
      // opens the match page.
      if ((isTvDevice || entry.event.status === 'live') && watchEvent(entry.event)) return;
      const onFollowAlerts = followAlertsOf(entry);
      if (isTvDevice) onFollowAlerts?.();
      else void openMatchDetailPage(screen, { entry, onFollowAlerts });
    },
  };
}
