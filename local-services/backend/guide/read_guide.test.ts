/*
 * The tests hand small XMLTV texts to `readGuide` as streams, gzipped or plain, with a question
 * that holds the channels of a list and a span of time in seconds. They check two results: the
 * answer, which names a guide channel for each asked one by position, and the programmes that
 * reach the callback.
 */
import { gzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { readGuide } from './read_guide.ts';

const channel = (id: string, name: string) =>
  `<channel id="${id}"><display-name>${name}</display-name></channel>`;
/**
 * Runs from 10:00 to 11:00 on 1 January 2030, well inside the day that each question asks for from
 * midnight UTC.
 */
const programme = (id: string, title: string) =>
  `<programme start="20300101100000" stop="20300101110000" channel="${id}"><title>${title}</title></programme>`;

it('finds the channels of a list by their guide id, or else by name and country', async () => {
  const guide = `<tv>${channel('a.fr', 'One')}${channel('Nova.ES', 'Nova TV')}${channel('nova.pt', 'Nova TV')}
    ${programme('a.fr', 'First')}${programme('nova.pt', 'Second')}${programme('nova.es', 'Third')}
    ${programme('other.fr', 'Fourth')}</tv>`;
  // "A.fr@HD" has to match "a.fr" despite its case and quality. The third has an id that the guide
  // lacks, so its name and group lead to "a.fr" too. The last matches by its second name, and its
  // group picks "nova.pt" over "Nova.ES".
  const channels = [
    { guideIds: ['A.fr@HD'], names: ['Something'], group: '' },
    { guideIds: [], names: ['PT: Nova TV HD'], group: '' },
    { guideIds: ['unknown'], names: ['One FHD'], group: 'FR' },
    { guideIds: [], names: ['Two'], group: 'FR' },
    { guideIds: [], names: ['The second one', 'Nova TV'], group: 'PT' },
  ];
  const from = Date.UTC(2030, 0, 1) / 1000;
  const titles = new Map<string, string[]>();
  const found = await readGuide(
    new Blob([gzipSync(guide)]).stream(),
    { channels, country: null, from, to: from + 86_400 },
    async (id, programmes) =>
      titles.set(
        id,
        programmes.map(({ title }) => title),
      ),
  );
  // Two channels may share a guide channel, and null keeps the place of "Two", since `ListGuides`
  // pairs the answer with its question by index.
  expect(found).toEqual({
    channels: ['a.fr', 'nova.pt', 'a.fr', null, 'nova.pt'],
    isGuide: true,
    isWhole: true,
  });
  expect(titles.get('nova.pt')).toEqual(['Second']);
  // No channel asked for this one, so its programmes must not reach the callback.
  expect(titles.has('other.fr')).toBe(false);
});

it('keeps to the country that the list says, where channels share a name', async () => {
  // The wrong country comes first in each pair, so taking the first channel of that name would
  // fail.
  const ids = ['rtl.de', 'rtl.hu', 'rts1.ch', 'rts1.rs'];
  const described = ids.map((id) => channel(id, id.startsWith('rtl') ? 'RTL' : 'RTS 1') + programme(id, id));
  const channels = ['HU: RTL', 'RS: RTS 1'].map((name) => ({ guideIds: [], names: [name], group: '' }));
  const from = Date.UTC(2030, 0, 1) / 1000;
  const found = await readGuide(
    new Blob([`<tv>${described.join('')}</tv>`]).stream(),
    { channels, country: null, from, to: from + 86_400 },
    async () => {},
  );
  expect(found.channels).toEqual(['rtl.hu', 'rts1.rs']);
});

// The guide's id names no country. With "AL" the channel counts as Albanian and the Italian one
// gets null; without a country, the name is enough.
it.each([
  ['AL', null],
  [null, 'discovery'],
])('a channel whose country nobody names has that of its guide: %s', async (country, expected) => {
  const channels = [{ guideIds: [], names: ['Discovery Channel'], group: 'Italy' }];
  const guide = `<tv>${channel('discovery', 'Discovery Channel')}${programme('discovery', 'Sharks')}</tv>`;
  const from = Date.UTC(2030, 0, 1) / 1000;
  const question = { channels, country, from, to: from + 86_400 };
  const found = await readGuide(new Blob([guide]).stream(), question, async () => {});
  expect(found.channels).toEqual([expected]);
});

it('reads a guide that is padded, and ends long before its file', async () => {
  // Five million zero bytes follow the gzip data. The guide also has no channel element, so the id
  // must be found from its programme alone.
  const file = Buffer.concat([gzipSync(`<tv>${programme('a', 'News')}</tv>`), Buffer.alloc(5e6)]);
  const channels = [{ guideIds: ['a'], names: ['One'], group: '' }];
  const from = Date.UTC(2030, 0, 1) / 1000;
  const question = { channels, country: null, from, to: from + 86_400 };
  const found = await readGuide(new Blob([file]).stream(), question, async () => {});
  expect(found.channels).toEqual(['a']);
});
