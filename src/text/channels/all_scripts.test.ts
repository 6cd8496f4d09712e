/*
 * Sends the same names through the name index and the selection of wanted channels, and expects
 * both to agree in every script. Positions in the channel list serve as stream ids, so inserting a
 * channel shifts the expected numbers.
 */
import { expect, it } from 'vitest';
import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';
import { selectWantedChannels } from './wanted_channels.ts';

const CHANNELS = [
  'RU: Кино 1 HD',
  'RU: Матч 1 FHD',
  'RU: Матч ТВ HD',
  'AR: دبي الرياضية 1 HD',
  'AR: قناة الكأس 1 ᴴᴰ',
  'GR: ΕΡΤ2 HD',
  'GR: ΕΡΤ1 HD',
  'JP: フジテレビ HD',
  'JP: 日本テレビ ʜᴅ',
  'FR: CANAL+ SPORT 360 HD',
  'UK: BBC ONE FHD',
];
const INDEX = buildChannelNameIndex(
  CHANNELS.map((name, streamId) => ({ streamId, name, group: null, epgId: null, alternativeNames: [] })),
);

// The last three cases are near misses: "Матч 3" must not settle for "Матч 1".
it.each([
  ['Матч 1', 1],
  ['МАТЧ! ТВ', 2],
  ['الكأس ١', 4],
  ['ΕΡΤ 1', 6],
  ['日本テレビ', 8],
  ['Canal Plus Sport 360', 9],
  ['BBC 1', 10],
  ['Матч 3', null],
  ['أبوظبي 1', null],
  ['テレビ朝日', null],
])('finds "%s" among channels of all scripts, for a match and for the guide', (name, position) => {
  expect(findChannelMatches(name, INDEX)[0]?.entry.streamIds[0] ?? null).toBe(position);
  const candidates = CHANNELS.map((channel, streamId) => ({
    streamId,
    name: channel,
    category: null,
    epgChannelId: null,
    versions: [],
  }));
  const query = { candidates, categoryPatterns: [], namePatterns: [], limit: 80, country: null };
  // Stricter than the check of the index, which looks at the first match only: here one extra
  // stream fails the test.
  expect(selectWantedChannels({ ...query, preferNames: [name] }).map(({ streamId }) => streamId)).toEqual(
    position === null ? [] : [position],
  );
});
