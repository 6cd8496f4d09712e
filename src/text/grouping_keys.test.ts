import { expect, it } from 'vitest';
import { movieGroupingKey, stripVariantTags } from './grouping_keys.ts';
import { cleanStreamTitle } from './stream_titles.ts';
import { keepTagGroup } from './tag_groups.ts';
import { TitleRows } from './title_rows.ts';
import { yearTextOf } from './title_years.ts';

it.each([
  ['Marvel', true, false, true],
  ['Marvel', false, false, false],
  ['FR', true, false, false],
  ['ab', true, false, false],
  ['Marvel, DC', true, false, false],
  [' Saga ', false, true, true],
  ['Saga', false, true, false],
  [' Saga 4K ', false, true, false],
  [' ', true, true, false],
])('judges the group "%s" (at start %s, between bars %s): %s', (group, isAtStart, isPipeGroup, keep) => {
  expect(keepTagGroup(group, isAtStart, isPipeGroup)).toBe(keep);
});

it.each([
  // name, key of channels and series, key of films, title shown
  ['Breaking Bad (US) FHD++ ▀▄', 'breaking bad', 'breaking bad', 'Breaking Bad ++'],
  ['The Office | VOSTFR', 'the office', 'the office', 'The Office'],
  ['|FR| Inception (2010) [4K]', 'inception []', 'inception', 'Inception'],
  ['FR - Inception 4K HDR', 'inception', 'inception', 'Inception'],
  [
    '[Marvel] Thor: Ragnarök | Saga | FHD+',
    '[marvel] thor: ragnarök saga',
    'marvel thor ragnarök saga',
    '[Marvel] Thor: Ragnarök | Saga',
  ],
  ['FR| LE PONT EN FEU 4K', 'le pont feu', 'le pont feu', 'LE PONT EN FEU'],
  ['FR | Inception', 'inception', 'inception', 'Inception'],
  ['M.A.S.H. / IMAX', 'm.a.s.h imax', 'm a s h', 'M.A.S.H'],
  ['Un monde en feu EN', 'un monde feu', 'un monde feu', 'Un monde en feu'],
  // What would leave nothing keeps what it has.
  ['1917 (2019) FHD', '1917', '1917', '1917'],
  ['4K', '4k', '4k', '4K'],
  ['(Untitled)', '(untitled)', '(untitled)', '(Untitled)'],
  ['', '', '', ''],
])('cleans "%s"', (name, key, filmKey, title) => {
  expect([stripVariantTags(name), movieGroupingKey(name), cleanStreamTitle(name)]).toEqual([
    key,
    filmKey,
    title,
  ]);
});

it('tells titles of one name apart by TMDB id and year', () => {
  const groups = (...rows: [name: string, tmdbId: number | null][]) => {
    const titleRows = new TitleRows((row) => stripVariantTags(rows[row]![0]));
    for (const [name] of rows) titleRows.add(stripVariantTags(name));
    return titleRows.titles((row) => ({ year: yearTextOf(rows[row]![0]), tmdbId: rows[row]![1] }));
  };
  expect(
    groups(['Galactica (1978)', null], ['Galactica (2003) HD', null], ['Galactica (2003)', null]),
  ).toEqual([[0], [1, 2]]);
  expect(groups(['Galactica', 501], ['Galactica', 1972], ['Galactica HD', 501])).toEqual([[0, 2], [1]]);
  // Without an id a row joins the only candidate, and none when there are two.
  expect(groups(['Dune (2021) HD', null], ['Dune (2021)', 1], ['Dune (1984)', 2])).toEqual([[0, 1], [2]]);
  expect(groups(['Dune HD', null], ['Dune', 1], ['Dune', 2])).toEqual([[0], [1], [2]]);
});
