/*
 * Checks how a name is parsed into key, country, family and number, and then how an index of
 * channels uses these parts to find streams. The parsing cases pass no country hint, so a country
 * in the results comes from the name itself. The index test builds one index and queries it
 * repeatedly, with each channel's position in the list as its stream id.
 */
import { expect, it } from 'vitest';
import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';
import { parseChannelName } from './match_key.ts';

// Sections are cut off before country words are read, so "FR| beIN SPORTS 1" has no country, but
// "beIN Sports France 1" has. "France 2" keeps its first word because it is the channel's own
// name. "TF1" has a number but no family, as "tf" is not among the sports families.
it.each([
  // name, key, country, family, number
  ['FR| beIN SPORTS 1 FHD', 'bein sports 1', null, 'bein sports', '1'],
  ['BEIN SPORT 1 (backup)', 'bein sports 1', null, 'bein sports', '1'],
  ['beinsports1 ᴴᴰ', 'bein sports 1', null, 'bein sports', '1'],
  ['beIN Sports France 1', 'bein sports 1', 'FR', 'bein sports', '1'],
  ['beIN MAX 4', 'bein sports max 4', null, 'bein sports max', '4'],
  ['France 2', 'france 2', null, null, '2'],
  ['Sky Sports Football UK', 'sky sports football', 'GB', null, null],
  ['Canal+ Sport 360', 'canal+ sport 360', null, 'canal+ sport', '360'],
  ['C+ Sport', 'canal+ sport', null, 'canal+ sport', null],
  ['TF1', 'tf 1', null, null, '1'],
  ['Eleven Sports 2', 'eleven sports 2', null, 'eleven sports', '2'],
  ['FS1', 'fox sports 1', null, null, '1'],
  ['SN1', 'sportsnet 1', null, 'sportsnet', '1'],
  ['BBC ONE HD', 'bbc 1', null, null, '1'],
  ['VIP: [UK] Sky Arts (only 50 fps)', 'sky arts only', null, null, null],
  ['RU: Матч! ТВ HD', 'match tv', null, null, null],
  ['قناة الكأس ١', 'قناه الكاس 1', null, null, '1'],
  ['ΕΡΤ1 HD', 'ert 1', null, null, '1'],
  ['日本テレビ HD', '日本テレビ', null, null, null],
  ['L’Équipe HD', 'lequipe', null, null, null],
  // "de" is a country only at the end or before a number.
  [
    'Movistar Liga de Campeones 3 HD',
    'movistar liga de campeones 3',
    null,
    'movistar liga de campeones',
    '3',
  ],
  ['Sky Sport DE 1', 'sky sport 1', 'DE', 'sky sport', '1'],
  ['Sky Sport 1 DE', 'sky sport 1', 'DE', 'sky sport', '1'],
  ['★', '', null, null, null],
])('parses "%s"', (name, key, country, familyBase, number) => {
  expect(parseChannelName(name)).toMatchObject({ key, country, isTimeshift: false, familyBase, number });
});

// The plus must follow a blank, a bracket or the start, so that "Canal+ 1" does not count as late.
it.each(['TF1 +1', 'TF1 (+1)', 'TF1 +2h', 'TF1 Timeshift'])('knows that "%s" runs late', (name) => {
  expect(parseChannelName(name).isTimeshift).toBe(true);
});

it('indexes channels by country and meaning', () => {
  const channels: [name: string, ...alternativeNames: string[]][] = [
    ['FR: TF1 HD'],
    ['TF1 FHD'],
    ['TF1 +1'],
    [' '],
    ['Arcadia TV'],
    ['FR| beIN SPORTS 1'],
    ['FR| beIN SPORTS 2'],
    ['ES| beIN SPORTS 2'],
    ['Arcadia Sport', 'FHD', 'IT: Arcadia Sport'],
  ];
  const index = buildChannelNameIndex(
    channels.map(([name, ...alternativeNames], streamId) => ({
      streamId,
      name,
      group: null,
      epgId: null,
      alternativeNames,
    })),
  );
  // Streams 2 and 3 are absent: one runs late, the other is blank. Stream 8 gets its country from
  // an alternative name, and its alternative "FHD" adds no entry. "?" stands for an unknown
  // country.
  expect(
    [...index.byCountryKey.values()].map(({ countryKey, streamIds }) => [countryKey, ...streamIds]),
  ).toEqual([
    ['FR|tf 1', 0, 1],
    ['?|arcadia tv', 4],
    ['FR|bein sports 1', 5],
    ['FR|bein sports 2', 6],
    ['ES|bein sports 2', 7],
    ['IT|arcadia sport', 8],
  ]);
  const find = (name: string, country?: string) =>
    findChannelMatches(name, index, country).map(({ entry, isLoose, isCountryConfirmed }) => [
      entry.countryKey,
      isLoose,
      isCountryConfirmed,
    ]);
  expect(find('bein sports 2')).toEqual([
    ['FR|bein sports 2', false, false],
    ['ES|bein sports 2', false, false],
  ]);
  expect(find('bein sports 2', 'Spain')).toEqual([['ES|bein sports 2', false, true]]);
  // Without a number the whole family in that country is found, marked as loose.
  expect(find('bein sports', 'FR')).toEqual([
    ['FR|bein sports 1', true, true],
    ['FR|bein sports 2', true, true],
  ]);
  // A number that is not listed finds nothing, rather than a sibling such as "bein sports 2".
  expect(find('bein sports 3', 'FR')).toEqual([]);
  // A channel of unknown country is still found, but its country is not confirmed.
  expect(find('Arcadia TV', 'FR')).toEqual([['?|arcadia tv', false, false]]);
});
