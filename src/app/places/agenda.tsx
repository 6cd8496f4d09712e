import { AgendaScreen, NextUpTabBadge } from '#features/agenda';
import type { Places } from '../places.ts';

export default {
  tabs: { nextUp: { Page: AgendaScreen, Badge: NextUpTabBadge } },
} satisfies Places;
