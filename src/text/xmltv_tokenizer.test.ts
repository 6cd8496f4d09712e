/*
 * Feeds small guides to the tokenizer and checks the programmes it returns, then what it tells of
 * the document itself. One tokenizer serves a whole document, since text, encoding and endless
 * programmes carry over from chunk to chunk. It wants a single channel and a window from 12:00 to
 * 23:45 UTC, which decides what the times in each test lead to.
 */
import { expect, it } from 'vitest';
import { XmltvTokenizer } from './xmltv_tokenizer.ts';

const at = (time: string) => Date.parse(`2024-05-01T${time}Z`) / 1000;
/**
 * The blanks and capitals in the channel have to be trimmed and lowered before it equals the
 * wanted "one.fr".
 */
const programme = (body: string, attributes = 'start="20240501183000" stop="20240501230000"') =>
  `<programme ${attributes} channel=' One.FR '>${body}</programme>`;

/** Feeds one byte at a time, which splits every tag and every character. */
function read(document: string, encoding: BufferEncoding = 'utf8') {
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

// An unknown entity stays as written, and so does "&" when no ";" follows within nine characters.
// Empty, blank and self-closed titles are passed over for the first one with text.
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

// The offset is subtracted: 18:30 at +02:00 is 16:30 UTC. A time without minutes or with month 13
// gives no programme.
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

it.each([
  ['windows-1252', '', 'L\x92\xe9t\xe9 \x80', 'L’été €'],
  ['Windows-1250', '', '\x8cwiat', 'Świat'],
  ['windows-1251', '', '\xcc\xe8\xf0', 'Мир'],
  ['ISO-8859-9', '', '\xddstanbul', 'İstanbul'],
  ['UTF-8', '<title lang="x">Z\xc3\xa9ro</title>', '\xe9t\xe9', 'Zéro'],
  ['UTF-8', '', '\xe9t\xe9', 'été'],
  ['UTF-16', '', 'Z\xc3\xa9ro', 'Zéro'], // its bytes say otherwise
])('reads a guide that calls itself %s', (encoding, others, title, expected) => {
  // Written as Latin-1, each escape such as "\xe9" becomes exactly one byte of the document.
  const document = `<?xml version="1.0" encoding="${encoding}"?>${programme(`${others}<title>${title}</title>`)}`;
  expect(read(document, 'latin1').programmes[0]!.title).toBe(expected);
});

it('reads a guide in UTF-16', () => {
  const document = `\ufeff<?xml version="1.0" encoding="utf-16"?>${programme('<title>Été</title>')}`;
  expect(read(document, 'utf16le').programmes[0]!.title).toBe('Été');
});

it('lets a programme without an end last until the next one of its channel', () => {
  // The 10:00 programme stays because it ends at 13:00, inside the window. Of the two at 15:00 the
  // later replaces the earlier, as neither can end at its own start. The one at 23:50 is beyond
  // the window and only ends the one before it.
  const starts = ['1000', '1300', '1500', '1500', '1800', '2350'].map((time) =>
    programme(`<title>${time}</title>`, `start="20240501${time}00"`),
  );
  const { programmes, tokenizer } = read(`<tv>${starts.join('')}</tv>`);
  expect(programmes.map(({ title, stop }) => [title, stop])).toEqual([
    ['1000', at('13:00')],
    ['1300', at('15:00')],
    ['1500', at('18:00')],
    ['1800', at('23:50')],
  ]);
  expect([tokenizer.isGuide, tokenizer.isWhole]).toEqual([true, true]);
});

// An end that is not after the start counts as missing, so A lasts until B begins at 19:00. B has
// no successor and is not returned.
it.each([
  ['an end at its start', 'start="20240501180000" stop="20240501180000"'],
  [
    'no blanks between its attributes',
    "vps-start='20240501170000'start='20240501180000'stop='20240501190000'",
  ],
])('reads a programme with %s', (_, attributes) => {
  const { programmes } = read(
    `<tv>${programme('<title>A</title>', attributes)}${programme('<title>B</title>', 'start="20240501190000"')}`,
  );
  expect(programmes).toMatchObject([{ title: 'A', start: at('18:00'), stop: at('19:00') }]);
});

it('tells a guide from a web page, and a whole one from one that breaks off', () => {
  const tell = (document: string) => {
    const { tokenizer } = read(document);
    return [tokenizer.isGuide, tokenizer.isWhole];
  };
  expect(tell('<!doctype html><html><title>Sign in</title></html>')).toEqual([false, false]);
  // The opening "tv" tag makes it a guide, but only the closing one makes it whole.
  expect(tell(`<tv generator="x">${programme('<title>A</title>')}<programme`)).toEqual([true, false]);
});

it('is filled after 40 programmes of a channel, or at one beyond the window', () => {
  const many = read(`<tv>${programme('<title>A</title>').repeat(41)}`);
  expect([many.programmes.length, many.tokenizer.isFilled()]).toEqual([40, true]);
  // A start at or after the window's end marks the channel as done, and with one wanted channel
  // that fills the tokenizer.
  const late = read(`<tv>${programme('<title>A</title>', 'start="20240502000000" stop="20240502010000"')}`);
  expect([late.programmes.length, late.tokenizer.isFilled()]).toEqual([0, true]);
});
