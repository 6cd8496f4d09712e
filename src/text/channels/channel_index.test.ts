import { expect, it } from 'vitest';
import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';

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
