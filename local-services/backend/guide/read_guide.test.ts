import { deflateRawSync, gzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { readGuide } from './read_guide.ts';

const channel = (id: string, name: string) =>
  `<channel id="${id}"><display-name>${name}</display-name></channel>`;
const programme = (id: string, title: string) =>
  `<programme start="20300101100000" stop="20300101110000" channel="${id}"><title>${title}</title></programme>`;

it('finds the channels of a list by their guide id, or else by name and country', async () => {
  const guide = `<tv>${channel('a.fr', 'One')}${channel('Nova.ES', 'Nova TV')}${channel('nova.pt', 'Nova TV')}
    ${programme('a.fr', 'First')}${programme('nova.pt', 'Second')}${programme('nova.es', 'Third')}
    ${programme('other.fr', 'Fourth')}</tv>`;
  const channels = [
    { guideId: 'A.fr@HD', name: 'Something', group: '' },
    { guideId: '', name: 'PT: Nova TV HD', group: '' },
    { guideId: 'unknown', name: 'One FHD', group: 'FR' },
    { guideId: '', name: 'Two', group: 'FR' },
  ];
  const from = Date.UTC(2030, 0, 1) / 1000;
  const titles = new Map<string, string[]>();
  const found = await readGuide(
    new Blob([gzipSync(guide)]).stream(),
    { channels, from, to: from + 86_400 },
    async (id, programmes) =>
      titles.set(
        id,
        programmes.map(({ title }) => title),
      ),
  );
  expect(found).toEqual({ channels: ['a.fr', 'nova.pt', 'a.fr', null], isGuide: true, isWhole: true });
  expect(titles.get('nova.pt')).toEqual(['Second']);
  expect(titles.has('other.fr')).toBe(false);
});

/** As programs write a file that they pack while it arrives: the sizes follow behind. */
function zipped(text: string) {
  const [name, header] = [Buffer.from('guide.xml'), Buffer.alloc(30)];
  header.writeUInt32LE(0x04034b50, 0);
  header.writeUInt16LE(8, 6);
  header.writeUInt16LE(8, 8);
  header.writeUInt16LE(name.length, 26);
  return Buffer.concat([header, name, deflateRawSync(text), Buffer.from('PK\u0007\b and an index')]);
}
/** `<tv>` with a programme called "News", packed by xz. */
const XZ =
  '/Td6WFoAAAFpIt42AgAhARYAAAB0L+Wj4ABtAFFdAB4dCsPg9/m4Aa1dKgUdy5ajn4Ot2n+cswYG9NV0373nNa/BERl2R769gh2eNphbVzLTHSqrwqhPI0wLfCbaKsnzoKx9Jqa2jgfj/wE+uG8iHAAAAADi2DhJAAFpbpopsz6QQpkNAQAAAAABWVo=';

it.each([
  ['gzip', gzipSync],
  ['zip', zipped],
  ['xz', () => Buffer.from(XZ, 'base64')],
  ['nothing', Buffer.from],
])('reads a guide that is packed with %s', async (_, pack) => {
  const guide = pack(`<tv>${programme('one', 'News')}</tv>`);
  const question = { channels: [{ guideId: 'one', name: 'One', group: '' }], from: 0, to: 4e9 };
  const titles: string[] = [];
  const found = await readGuide(new Blob([guide]).stream(), question, async (_, [first]) =>
    titles.push(first!.title),
  );
  expect(found).toEqual({ channels: ['one'], isGuide: true, isWhole: true });
  expect(titles).toEqual(['News']);
});
