import type { ParseKeysWithoutVariables } from 'i18next';
import { MAIN_TABS, type MainTab } from '#core/services/destinations.ts';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import type { PhoneTab } from '../places.ts';

interface TabLook {
  /** The name under which visits are counted. */
  usageName: string;
  label: ParseKeysWithoutVariables;
  icon: Glyph;
  selectedIcon: Glyph;
}
export const TAB_LOOKS: Record<MainTab, TabLook> = {
  explorer: {
    usageName: 'explorer',
    label: 'navigation.explorer',
    icon: 'explorer',
    selectedIcon: 'explorerOn',
  },
  liveTv: { usageName: 'live', label: 'navigation.tv', icon: 'liveTv', selectedIcon: 'liveTvOn' },
  movies: { usageName: 'movies', label: 'contentMessages.movies', icon: 'film', selectedIcon: 'filmOn' },
  series: { usageName: 'series', label: 'contentMessages.series', icon: 'series', selectedIcon: 'seriesOn' },
  nextUp: { usageName: 'nextup', label: 'navigation.nextUp', icon: 'agenda', selectedIcon: 'agendaOn' },
  monitoring: {
    usageName: 'monitoring',
    label: 'navigation.playlists',
    icon: 'monitoring',
    selectedIcon: 'monitoring',
  },
};

export type ShownTab = PhoneTab & { name: MainTab };

/**
 * The tabs that features provide, in order. Monitoring is shown in wide windows only,
 * and the agenda where something can appear in it.
 */
export function shownTabs(
  tabs: { readonly [Name in MainTab]?: PhoneTab },
  { isCompactWidth, hasAgenda }: { isCompactWidth: boolean; hasAgenda: boolean },
) {
  const hidden = [isCompactWidth && 'monitoring', !hasAgenda && 'nextUp'];
  return MAIN_TABS.flatMap((name): ShownTab[] => {
    const tab = tabs[name];
    return tab && !hidden.includes(name) ? [{ name, ...tab }] : [];
  });
}
