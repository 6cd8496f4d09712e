import { expect, it } from 'vitest';
import { MAIN_TABS, type ShellDestination } from '#core/services/destinations.ts';
import { allPlaces } from './places.ts';
import { shownTabs } from './touch/main_tabs.ts';
import { touchPlaceOf } from './touch/touch_destinations.ts';
import { tvPlaceOf } from './tv/tv_destinations.ts';
import { availableTabs } from './tv/tv_tabs.ts';

const DESTINATIONS: readonly ShellDestination[] = [
  ...MAIN_TABS,
  'account',
  'discover',
  'hiddenCategories',
  'languageSettings',
  'notificationsSettings',
  'profiles',
  'qualitySettings',
  'subtitlesSettings',
  'pairTv',
  'playlists',
  'downloads',
];
const byTouch = (isCompactWidth: boolean, hasAgenda: boolean) => (destination: ShellDestination) =>
  touchPlaceOf(destination, {
    tabs: shownTabs(allPlaces.tabs, { isCompactWidth, hasAgenda }),
    places: allPlaces,
  });
const onTelevision = (hasTitles: boolean, hasAgenda: boolean) => (destination: ShellDestination) =>
  tvPlaceOf(destination, { tabs: availableTabs(allPlaces, { hasTitles, hasAgenda }), places: allPlaces });

it.each<[string, (destination: ShellDestination) => unknown, ShellDestination[]]>([
  ['a narrow window', byTouch(true, true), []],
  ['a wide window', byTouch(false, true), []],
  ['a wide window without an agenda', byTouch(false, false), []],
  ['a television', onTelevision(true, true), ['pairTv', 'downloads']],
  [
    'a television with channels only',
    onTelevision(false, false),
    ['movies', 'series', 'nextUp', 'pairTv', 'downloads'],
  ],
])('%s has a place for every other destination', (_, placeOf, nowhere) => {
  expect(DESTINATIONS.filter((destination) => !placeOf(destination))).toEqual(nowhere);
});
