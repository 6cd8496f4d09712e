import { expect, it } from 'vitest';
import { XmltvTokenizer } from './xmltv_tokenizer.ts';

const at = (time: string) => Date.parse(`2024-05-01T${time}Z`) / 1000;
const programme = (body: string, attributes = 'start="20240501183000" stop="20240501230000"') =>
  `<programme ${attributes} channel=' One.FR '>${body}</programme>`;

/** Feeds one byte at a time, which splits every tag and every character. */
function read(document: string, encoding: 'utf8' | 'latin1' = 'utf8') {
  const tokenizer = new XmltvTokenizer({
    wanted: new Set(['one.fr']),
    fromSec: at('12:00'),
    toSec: at('23:45'),
  });
  return {
    tokenizer,
    programmes: [...Buffer.from(document, encoding)].flatMap((byte) => tokenizer.feed(Uint8Array.of(byte))),
  };
}

it.each([
  ['<title>Tom &amp; Jerry, &#233;t&#xE9; &copy; 日本</title>', 'Tom & Jerry, été &copy; 日本'],
  ['<title>Fish & Chips for everyone;</title>', 'Fish & Chips for everyone;'],
  ['<title><![CDATA[News &amp; <Sport>]]></title>', 'News &amp; <Sport>'],
  [
    '<title/><title lang="x" /><titles>No</titles><title> </title><title lang="en">N<b>ew</b>s</title>',
    'News',
  ],
])('reads the title of %s', (body, title) => {
  expect(read(`<tv><programmes/><programme channel="one.fr"/>${programme(body)}`).programmes).toMatchObject([
    { channel: 'one.fr', title },
  ]);
});

it.each([
  ['20240501183000 +02:00', [at('16:30')]],
  ['202405011830 -0500', [at('23:30')]],
  ['2024050118', []],
  ['20241301183000', []],
])('reads the time %s', (start, expected) => {
  const { programmes } = read(
    `<tv>${programme('<title>A</title>', `start="${start}" stop="20240502000000"`)}`,
  );
  expect(programmes.map((found) => found.start)).toEqual(expected);
});

it('decodes windows-1252 with its own table', () => {
  const document = `<?xml version="1.0" encoding="windows-1252"?>${programme('<title>L\x92\xe9t\xe9 \x80</title>')}`;
  expect(read(document, 'latin1').programmes[0]!.title).toBe('L’été €');
});

it('is filled after 40 programmes of a channel, or at one beyond the window', () => {
  const many = read(`<tv>${programme('<title>A</title>').repeat(41)}`);
  expect([many.programmes.length, many.tokenizer.isFilled()]).toEqual([40, true]);
  const late = read(`<tv>${programme('<title>A</title>', 'start="20240502000000" stop="20240502010000"')}`);
  expect([late.programmes.length, late.tokenizer.isFilled()]).toEqual([0, true]);
});
