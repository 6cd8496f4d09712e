import type { ShellDestination } from '#core/services/destinations.ts';
import type { TvSettingsSectionName } from '#features/settings';
import type { allPlaces } from '../places.ts';
import type { TvTabName } from './tv_tabs.ts';

type TvPlace = { readonly tab: TvTabName; readonly section?: TvSettingsSectionName } | 'page';

const settings = (section: TvSettingsSectionName) => ({ tab: 'settings', section }) as const;

/** Where each destination leads on a television; null if nowhere. */
const TV_DESTINATIONS: { readonly [Name in ShellDestination]: TvPlace | null } = {
  explorer: { tab: 'home' },
  liveTv: { tab: 'liveTv' },
  movies: { tab: 'movies' },
  series: { tab: 'series' },
  nextUp: { tab: 'agenda' },
  monitoring: settings('playlist'),
  playlists: settings('playlist'),
  account: settings('account'),
  languageSettings: settings('account'),
  notificationsSettings: settings('account'),
  qualitySettings: settings('playback'),
  subtitlesSettings: settings('playback'),
  hiddenCategories: settings('categories'),
  discover: settings('discover'),
  profiles: 'page',
  pairTv: null,
  downloads: null,
};

/** Null where the layout lacks the place, or has no such tab for the active playlist. */
export function tvPlaceOf(
  destination: ShellDestination,
  { tabs, places }: { tabs: readonly TvTabName[]; places: typeof allPlaces },
) {
  const place = TV_DESTINATIONS[destination];
  if (place === 'page') return places.others[destination] ?? null;
  const isThere = place && tabs.includes(place.tab) && (!place.section || places.tvSettings[place.section]);
  return isThere ? place : null;
}
