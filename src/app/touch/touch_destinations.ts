import type { MainTab, ShellDestination } from '#core/services/destinations.ts';
import { openSettingsPage, type SettingsPageName } from '#features/settings';
import type { allPlaces, OpenPlace } from '../places.ts';

/** Where each destination leads by touch: to its tab, a page of its own or a page of the settings. */
const TOUCH_DESTINATIONS: { readonly [Name in ShellDestination]: 'tab' | 'page' | SettingsPageName } = {
  explorer: 'tab',
  liveTv: 'tab',
  movies: 'tab',
  series: 'tab',
  nextUp: 'tab',
  monitoring: 'tab',
  profiles: 'page',
  pairTv: 'page',
  account: 'account',
  discover: 'discover',
  playlists: 'playlists',
  downloads: 'downloads',
  hiddenCategories: 'hiddenCategories',
  languageSettings: 'language',
  notificationsSettings: 'notifications',
  qualitySettings: 'videoQuality',
  subtitlesSettings: 'openSubtitles',
};

/** Returns the name of a tab or what opens the page; null if no feature provides it. A tab that is not shown has a page. */
export function touchPlaceOf(
  destination: ShellDestination,
  { tabs, places }: { tabs: readonly { readonly name: MainTab }[]; places: typeof allPlaces },
): MainTab | OpenPlace | null {
  const tab = tabs.find(({ name }) => name === destination);
  if (tab) return tab.name;
  const place = TOUCH_DESTINATIONS[destination];
  if (place === 'tab' || place === 'page') return places.others[destination] ?? null;
  return places.settings[place] ? (screen) => openSettingsPage(screen, places.settings, place) : null;
}
