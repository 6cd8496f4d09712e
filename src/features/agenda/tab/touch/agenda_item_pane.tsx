import { AgendaVodPane } from '../../cards/agenda_vod_pane.tsx';
import { MatchDetailView } from '../../match/touch/match_detail_view.tsx';
import type { AgendaActions } from '../agenda_model.ts';
import type { AgendaListItem } from '../agenda_sections.ts';

/** The details of the selected row, beside the list. */
export function AgendaItemPane({
  item,
  actions,
  tv = false,
}: {
  item: AgendaListItem;
  actions: AgendaActions;
  tv?: boolean;
}) {
  const { entry, title, key } = item;
  return entry ? (
    <MatchDetailView
      key={key}
      entry={entry}
      layout={tv ? 'tv' : 'pane'}
      onFollowAlerts={() => actions.openFollowAlerts(entry)}
    />
  ) : (
    <AgendaVodPane key={key} item={title} onOpen={() => actions.openCalendarAgendaItem(title)} tv={tv} />
  );
}
