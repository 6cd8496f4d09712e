import { AgendaScreen, NextUpTabBadge, openNextUpPage, TvAgendaScreen } from '#features/agenda';
import type { Places } from '../places.ts';

export default {
  tabs: { nextUp: { Page: AgendaScreen, Badge: NextUpTabBadge } },
  tvTabs: { agenda: { Page: TvAgendaScreen } },
  // Links and notifications also lead here where the playlist has no agenda, and therefore no tab.
  others: { nextUp: openNextUpPage },
} satisfies Places;
