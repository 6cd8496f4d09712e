/*
 * Checks which channel a search puts first across spellings, scripts, numbers and plus signs, and
 * how a country narrows the result. Each case builds its own index with array positions as stream
 * ids, so a number points into the case's list and null means that not even a loose match may turn
 * up.
 */
import { expect, it } from 'vitest';
import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';

// Many cases rest on the aliases: "M+ LaLiga" and "MOVISTAR PLUS+ LALIGA" both become "movistar
// laliga". Others guard against matches that are too generous, such as "ESPN" finding "ESPN+",
// whose sign is spelled out as "plus".
it.each([
  ['beIN SPORTS 1', ['FR: beIN Sports 2 HD', 'FR: beIN Sports 1 FHD'], 1],
  ['beIN SPORTS 4', ['beIN SPORTS 1', 'beIN SPORTS 14'], null],
  ['Eurosport 1', ['Sport 1', 'Eurosprt 1'], 1],
  ['Arena Sports 1', ['Sky Sports 1'], null],
  ['Canal Foot', ['Canal Cinema'], null], // half of the words are not enough
  ['Velrador', ['Velrador Grand Stade'], 0],
  ['Sport TV', ['Sports Channel'], null],
  ['Sport TV1', ['Sport 1', 'PT: Sport TV 2', 'PT: Sport TV 1 HD'], 2],
  ['Матч ТВ', ['RU: Матч Премьер', 'RU: Матч ТВ HD'], 1],
  ['الكأس 1', ['AR: دبي 1', 'AR: قناة الكأس 1'], 1],
  ['Télé Sud', ['Tele Sud HD'], 0],
  ['S Sport Plus', ['S SPORT+ 1'], 0],
  ['ΕΡΤ1', ['GR: ERT2', 'GR: ERT1 HD'], 1],
  ['Match TV', ['RU: МАТЧ ТВ HD'], 0],
  ['Canal+ Sport', ['CANAL SPORT'], 0],
  ['ARD', ['DAS ERSTE'], 0],
  ['SRF zwei', ['SRF 1', 'SRF 2 HD'], 1],
  ['HD', ['HD'], null],
  // Channels of one broadcaster
  ['Polsat Sport 1', ['PL: Polsat Sport Extra 1', 'PL: Polsat Sport 1 HD'], 1],
  ['Polsat Sport Extra 1', ['PL: Polsat Sport 1', 'PL: Polsat Sport'], null],
  ['ESPN', ['ESPN+', 'ESPN Plus', 'ESPN Extra', 'ESPN Premium', 'ESPN News', 'ESPN +1'], null],
  ['ESPN+', ['US: ESPN HD'], null],
  ['ESPN Plus', ['US: ESPN', 'US: ESPN+ HD'], 1],
  ['MBC Drama', ['AR: MBC DRAMA + HD', 'AR: MBC DRAMA HD'], 1],
  ['beIN SPORTS 1', ['beIN SPORTS MAX 1', 'beIN SPORTS XTRA 1'], null],
  ['beIN SPORTS Extra 1', ['beIN SPORTS 1', 'beIN SPORTS XTRA 1'], 1],
  ['Sky Sports', ['Sky Sports Action', 'Sky Sports News'], null],
  ['MTV', ['MTV Live HD'], null],
  ['TF1 +1', ['TF1', 'Boomerang +1'], null],
  ['Boomerang +1', ['Boomerang'], null],
  ['TVA', ['TVA Sports'], null],
  ['TVP 1', ['TVP Info'], null],
  ['SSC 1', ['SSC SPORTS 1 HD'], 0],
  ['Al Jazeera', ['AL JAZEERA NEWS'], 0],
  ['M+ LaLiga', ['ES: MOVISTAR PLUS+ LALIGA'], 0],
])('looks for "%s" in %j', (name, channels, position) => {
  const index = buildChannelNameIndex(
    channels.map((channel, streamId) => ({
      streamId,
      name: channel,
      group: null,
      epgId: null,
      alternativeNames: [],
    })),
  );
  expect(findChannelMatches(name, index)[0]?.entry.streamIds[0] ?? null).toBe(position);
});

// In the first case "dazn 1" is also looked up as "eleven sports 1". That entry has no country, so
// it takes the asked "PT" and matches, while "DE: DAZN 1" is dropped. Asked for "DE", the same
// entry counts as German and the second name no longer applies.
it.each([
  ['DAZN 1', 'PT', ['ELEVEN SPORTS 1', 'DE: DAZN 1'], [0]],
  ['Eleven Sports 2', 'PT', ['PT: DAZN 1', 'PT: DAZN 2'], [1]],
  ['DAZN 1', 'DE', ['ELEVEN SPORTS 1', 'PT: ELEVEN SPORTS 1', 'DAZN 1'], [2]],
])('knows the two names of a Portuguese channel: "%s" in %s', (name, country, channels, places) => {
  const index = buildChannelNameIndex(
    channels.map((channel, streamId) => ({
      streamId,
      name: channel,
      group: null,
      epgId: null,
      alternativeNames: [],
    })),
  );
  // Compares the streams of all matches, so a surplus match fails here too.
  expect(findChannelMatches(name, index, country).flatMap(({ entry }) => entry.streamIds)).toEqual(places);
});

// The alternative name is read together with the channel's group, and "RTL HD" within "EX-YU" must
// not lend the channel a country. The key therefore keeps its "?".
it('reads the other names of a channel in its group', () => {
  const channel = { streamId: 1, name: 'Arena', group: 'EX-YU', epgId: null, alternativeNames: ['RTL HD'] };
  expect([...buildChannelNameIndex([channel]).byCountryKey.keys()]).toEqual(['?|arena']);
});
