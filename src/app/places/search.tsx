import { openSearch, TvSearchScreen } from '#features/search';
import type { Places } from '../places.ts';

export default {
  header: { search: { open: (screen, { device }) => openSearch(screen, device) } },
  tvTabs: { search: { Page: TvSearchScreen } },
} satisfies Places;
