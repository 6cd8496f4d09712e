import { expect, it } from 'vitest';
import { entryKind } from './entry_kind.ts';
import { categoriesOfGroup } from './group_categories.ts';
import { guideShift, type M3uEntry, m3uParse } from './m3u_entries.ts';
import { splitStreamAddress } from './stream_address.ts';
import { TextBytes } from './text_bytes.ts';

async function entriesOf(...pieces: string[]) {
  async function* text() {
    yield* pieces.map(TextBytes.of);
  }
  const entries: M3uEntry[] = [];
  for await (const batch of m3uParse(text())) entries.push(...batch);
  return entries;
}

it.each([
  ['a comma in a fact', '#EXTINF:-1 tvg-name="A, B" group-title="X, Y",One', 'One', 'X, Y'],
  ['a comma in the title', '#EXTINF:-1 group-title="X",One, two', 'One, two', 'X'],
  ['a quote in the title', '#EXTINF:-1 group-title="X",12" vinyl, live', '12" vinyl, live', 'X'],
  ['a quote in a fact', '#EXTINF:-1 tvg-name="12" vinyl, live" group-title="X",One', 'One', 'X'],
  ['a fact that does not end', '#EXTINF:-1 group-title="X,One', 'One', 'X'],
  ['a fact that does not end before another', '#EXTINF:-1 group-title="X tvg-id="a",One', 'One', 'X'],
  ['a fact that does not begin', '#EXTINF:-1 group-title=X Y" tvg-id="a",One', 'One', 'X Y'],
  [
    'single quotes',
    "#EXTINF:-1 tvg-id='a' group-title='L'Équipe, live',One, two",
    'One, two',
    "L'Équipe, live",
  ],
  ['no quotes', '#EXTINF:-1 tvg-id=a group-title=X & Y,One, two', 'One, two', 'X & Y'],
  ['quotes only elsewhere', '#EXTINF:-1 tvg-id="a" group-title=X,One "two"', 'One "two"', 'X'],
  ['a fact that ends with "="', '#EXTINF:-1 tvg-logo="http://l/?a=" group-title="X",One', 'One', 'X'],
  ['a group of its own line', '#EXTINF:0,One\n#EXTGRP: X \n#EXTVLCOPT:a=b', 'One', 'X'],
  ['line ends of Windows, blank lines', '\r\n#EXTINF:-1 ,One \r\n\r\n', 'One', ''],
  ['blanks of other scripts', '#EXTINF:-1 group-title="\u3000X\u00a0",\ufeff◉ One 😀\u2003', '◉ One 😀', 'X'],
  ['a fact twice', '#EXTINF:-1 group-title="X" group-title="Y",One', 'One', 'X'],
  ['no title', '#EXTINF:-1 tvg-name="One",', 'One', ''],
  ['neither title nor comma', '#EXTINF:-1', 'My channel', ''],
])('reads an entry with %s', async (_, lines, name, group) => {
  const entries = await entriesOf(`${lines}\nhttp://h/My%20channel.ts`);
  expect(entries.map((entry) => [entry.name.toString(), entry.group])).toEqual([[name, group]]);
});

it.each([
  ['logo="http://l/1.png"', 'http://l/1.png'],
  ['logo="http://l/1.png" tvg-logo="http://l/2.png"', 'http://l/2.png'],
  ['tvg-logo="" logo="http://l/1.png"', 'http://l/1.png'],
  ['group-logo="http://l/1.png"', ''],
  ["logo='http://l/1.png' group-title='A'", 'http://l/1.png'],
])('finds the logo in %s', async (facts, logo) => {
  const [entry] = await entriesOf(`#EXTINF:-1 ${facts},One\nhttp://h/1.ts`);
  expect(entry!.logo.toString()).toBe(logo);
});

it.each([
  ['#EXTM3U tvg-shift=-2 url-tvg="http://g/"', -2],
  ['#EXTINF:-1 tvg-shift="+5.5" group-title="A",One', 5.5],
  ["#EXTM3U url-tvg='http://g/' tvg-shift='1'", 1],
  ['#EXTINF:-1 tvg-shift="" group-title="A",One', null],
  ['#EXTINF:-1 tvg-shift="9999",One', null],
  ['#EXTINF:-1,One', null],
])('reads by how much the guide is moved in %s', (line, hours) => expect(guideShift(line)).toBe(hours));

it.each([
  ['Animation;Kids', ['Animation', 'Kids']],
  [' FR | A ;; FR | B;', ['FR | A', 'FR | B']],
  ['Kids;Kids', ['Kids']],
  ['R&amp;B;Soul &#39;60s;L&amp;eacute;on', ['R&amp;B', 'Soul &#39;60s', 'L&amp;eacute;on']],
  ['Drama&Crime;Kids', ['Drama&Crime', 'Kids']],
  ['', ['']],
  [';', [';']],
])('finds the categories of the group "%s"', (group, names) =>
  expect(categoriesOfGroup(group)).toEqual(names),
);

it.each([
  ['http://h/u/p/5', 'One', 'live'],
  ['http://h/u/p/5.ts?movie=/movie/', 'One', 'live'],
  ['udp://@239.0.0.1:1234', 'One', 'live'],
  ['HTTPS://h/a.MKV?token=1', 'One', 'film'],
  ['http://h/movie/u/p/5', 'One', 'film'],
  ['http://h/series/u/p/5.mp4', 'One', 'episode'],
  ['http://h/u/p/5', 'One s1.e2', 'episode'],
  ['http://h/u/p/5', 'Class1E2 news', 'live'],
])('takes %s, "%s" for %s', async (address, name, kind) => {
  const [entry] = await entriesOf(`#EXTINF:-1,${name}\n`, address);
  expect(entryKind(entry!).kind).toBe(kind);
});

it.each([
  ['http://h/u/p/5', 'film'],
  ['http://h/watch?v=5', 'film'],
  ['http://h/live/u/p/5', 'live'],
  ['http://h/u/p/5.ts', 'live'],
  ['http://h/5.m3u8?a=b', 'live'],
])('takes %s for a %s if the list calls it a film', async (address, kind) => {
  const [entry] = await entriesOf(`#EXTINF:-1 tvg-id="a" tvg-type="movie" group-title="A",One\n`, address);
  expect(entryKind(entry!).kind).toBe(kind);
});

it.each([
  ['', {}],
  ['|User-Agent=Box%2F1.0&Referer=http://h/a/', { 'User-Agent': 'Box/1.0', Referer: 'http://h/a/' }],
  [
    '|origin=http://h|user-agent=Mozilla/5.0 (X11)',
    { Origin: 'http://h', 'User-Agent': 'Mozilla/5.0 (X11)' },
  ],
  ['|Cookie=a%3D1; b=2', { Cookie: 'a=1; b=2' }],
  ['|User-Agent=Box%0d%0aCookie: a', { 'User-Agent': 'BoxCookie: a' }],
  ['|User-Agent=100%', { 'User-Agent': '100%' }],
  ['|seekable=0&Host=h&Range=bytes=0-&Referer=', {}],
])('takes "%s" for no part of the address', async (options, headers) => {
  const [entry] = await entriesOf(`#EXTINF:-1,One\nhttp://h/movie/u/p/5.mkv${options}\n`);
  expect(entry!.address).toMatchObject({ number: 5, extension: 'mkv' });
  const address = entry!.address.text.toString();
  expect(splitStreamAddress(entry!.address.line.toString())).toEqual({ address, headers });
});

it.each([
  ['http://h/live/u/p/3.ts$Line 2', 'http://h/live/u/p/3.ts', 'ts'],
  ['http://h/3$线路', 'http://h/3', ''],
  ['http://h/The $100 Bill.mkv', 'http://h/The $100 Bill.mkv', 'mkv'],
  ['http://h/3$token', 'http://h/3$token', ''],
])('sends "%s" as "%s", and makes its id of the whole', async (line, sent, extension) => {
  const [entry] = await entriesOf(`#EXTINF:-1,One\n${line}\n`);
  expect(entry!.address).toMatchObject({ number: null, extension });
  expect(entry!.address.text.toString()).toBe(line);
  expect(splitStreamAddress(line).address).toBe(sent);
});

it('hands the player nothing but streams', async () => {
  const addresses = ['file:///etc/passwd', '/etc/passwd', 'edl://x', 'av://lavfi:x', 'http://', 'one.ts'];
  expect(await entriesOf(...addresses.map((address) => `#EXTINF:-1,One\n${address}\n`))).toEqual([]);
});
