import { AgendaScreen, NextUpTabBadge, TvAgendaScreen } from '#features/agenda';
import type { Places } from '../places.ts';

export default {
  tabs: { nextUp: { Page: AgendaScreen, Badge: NextUpTabBadge } },
  tvTabs: { agenda: { Page: TvAgendaScreen } },
} satisfies Places;
