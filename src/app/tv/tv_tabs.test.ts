import { expect, it } from 'vitest';
import { availableTabs, TV_TABS, type TvTabName, visitTab } from './tv_tabs.ts';

it.each([
  [
    [0, 1, 2, 3, 4],
    [0, 2, 3, 4],
  ],
  [
    [0, 2, 3, 4, 5],
    [0, 3, 4, 5],
  ],
  [
    [0, 2, 3, 4, 6, 5],
    [0, 3, 4, 5],
  ],
  [
    [0, 2, 3, 2],
    [0, 2, 3],
  ],
])('of the pages %j these are kept: %j', (visits, kept) => {
  const shown = visits.reduce<readonly TvTabName[]>(
    (visited, index) => visitTab(visited, TV_TABS[index]!),
    [],
  );
  expect(shown.map((name) => TV_TABS.indexOf(name)).sort()).toEqual(kept);
  expect(shown.at(-1)).toBe(TV_TABS[visits.at(-1)!]);
});

it('the rail leads to what stands, and to films and an agenda only where there are some', () => {
  const tab = { Page: () => null };
  const places = { tvTabs: { home: tab, movies: tab, series: tab, agenda: tab }, tvSettings: {} };
  const all = { hasTitles: true, hasAgenda: true };
  expect(availableTabs(places, all)).toEqual(['home', 'movies', 'series', 'agenda']);
  expect(availableTabs(places, { hasTitles: false, hasAgenda: false })).toEqual(['home']);
  expect(availableTabs({ tvTabs: {}, tvSettings: { help: tab } }, all)).toEqual(['settings']);
});
