/*
 * Runs `M3uList` against small local servers that send hand-written HTTP answers, so that
 * decoding, ids, counts, guides and downloads are tested through real sockets. Most tests build a
 * list with `entry`, serve it, and read it with `readAll` or a single method. A `SharedLists` is
 * passed to each client and holds what has been downloaded, so a test that wants a fresh download
 * makes a new one, and a test of sharing hands the same one to several clients.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import { expect, it, vi } from 'vitest';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { startOddServer, startRawServer } from '#host/testing/raw_server.ts';
import { idOfCategory, idOfSeries } from '#text/m3u/entry_ids.ts';
import { stableNumber } from '#text/stable_number.ts';
import { M3uList } from './m3u_list.ts';
import type { ListedTitle } from './provider_client.ts';

const entry = (name: string, address: string) =>
  `#EXTINF:-1 tvg-id="${name}.fr" group-title="A",${name}\n${address}\n`;
/**
 * Without a Content-Length header, `read` cannot call the list whole by its length and has to
 * judge by how the text ends.
 */
const serve = (list: string) => startOddServer(`HTTP/1.1 200 OK\r\n\r\n${list}`);

/**
 * Steps through the generator by hand, because `for await` would drop its return value, which
 * holds the counts.
 */
async function readAll(list: M3uList, options?: { isNew: boolean }) {
  const batches = list.titles(options);
  const titles: ListedTitle[] = [];
  let batch = await batches.next();
  for (; !batch.done; batch = await batches.next()) titles.push(...batch.value);
  return { titles, counts: batch.value };
}

// The first case names no charset, so the encoding has to be found from the bytes; the second one
// names it in the header.
it.each([
  ['', 'Кухня', 'Комедии'],
  ['Content-Type: text/plain; charset=windows-1251\r\n', 'Я', 'Мы'],
])(
  'reads a packed list in Windows-1251, and keeps the ids of its series and groups (%s)',
  async (type, name, group) => {
    // Moves the letters from А to я to their Windows-1251 bytes: "Я" is 0x42F, and less 0x350 that
    // is 0xDF. ASCII stays as it is. Ё and ё lie outside this range and would come out wrong.
    const inWindows1251 = (text: string) =>
      Buffer.from(Array.from(text, (letter) => letter.charCodeAt(0) - (letter < 'А' ? 0 : 0x350)));
    const list = `#EXTM3U url-tvg="http://g/a.xml"\n#EXTINF:-1 group-title="${group}",${name} S01E01\nhttp://h/series/u/p/1.mkv\n`;
    // The same bytes read as Latin-1. The ids have to match this garbled text, while the names
    // shown are decoded properly.
    const before = (text: string) => inWindows1251(text).toString('latin1');
    await using server = await startRawServer((socket) =>
      socket.once('data', () => {
        socket.write(`HTTP/1.1 200 OK\r\n${type}\r\n`);
        // No header announces the gzip, so only the first bytes of the body tell that it is
        // packed.
        socket.end(gzipSync(inWindows1251(list)));
      }),
    );
    const read = new M3uList({ url: server.address }, new SharedLists());
    expect(await read.check()).toMatchObject({ status: 'ONLINE' });
    expect((await read.guides())!.addresses).toEqual(['http://g/a.xml']);
    expect((await readAll(read)).titles).toMatchObject([
      {
        name,
        streamId: String(idOfSeries(before(name), before(group))),
        looks: { categories: [group], categoryIds: [idOfCategory(before(group))] },
      },
    ]);
  },
);

it('knows the entries of a list by the ids that devices give them', async () => {
  // Both end in the number 7, which therefore cannot tell them apart. After the whole list is
  // read, each gets an id made from its full address instead.
  const shared = ['http://one/movie/u/p/7.mkv', 'http://two/movie/u/p/7.mkv'] as const;
  // The first line mixes double, single and missing quotes, and the comma in "ids=1,2" belongs to
  // an address and does not part two of them.
  await using server = await serve(
    [
      '#EXTM3U url-tvg="http://g/a.xml,http://g/b.php?ids=1,2" x-tvg-url=http://g/c.xml.gz url-tvg=\'http://g/d.xml\'\r\n',
      entry('One', 'http://h/live/u/p/5.ts|User-Agent=Box%2F1'),
      entry('Dune', 'http://h/dune.mkv?token=x').replace('"A"', '"Animation;FR | Kids"'),
      entry('Seven', shared[0]),
      entry('Eight', shared[1]),
      entry('Room 104', 'http://h/series/u/p/21.mkv'),
      entry('Room 105', 'http://h/series/u/p/22.mkv'),
      entry('Class 10', 'http://h/series/u/p/23.mkv'),
      entry('Dark S01E01', 'http://h/series/u/p/24.mkv'),
      entry('Dark S01E02', 'http://h/series/u/p/25.mkv'),
    ].join(''),
  );
  const list = new M3uList({ url: server.address }, new SharedLists());
  const { counts, titles } = await readAll(list);
  // Five episodes make three series: two of "Dark", two of "Room", and "Class 10", which has no
  // second number to prove a series and so keeps its full name.
  expect(counts).toMatchObject({ channelCount: 1, movieCount: 3, seriesCount: 3 });
  // "Dark" precedes "Room" although it comes later in the list, since numbered names are held back
  // until `SeriesNames.end`.
  expect(titles.map(({ name, streamId }) => [name, streamId])).toEqual([
    ['Dune', String(stableNumber('http://h/dune.mkv?token=x'))],
    ['Seven', String(stableNumber(shared[0]))],
    ['Eight', String(stableNumber(shared[1]))],
    ['Dark', String(idOfSeries('Dark', 'A'))],
    ['Room', String(idOfSeries('Room', 'A'))],
    ['Class 10', String(idOfSeries('Class 10', 'A'))],
  ]);
  // The group is split at the semicolon, and the language comes from the first category that names
  // one, here the second.
  expect(titles[0]).toMatchObject({
    categoryLanguage: 'fr',
    looks: {
      categories: ['Animation', 'FR | Kids'],
      categoryIds: ['Animation', 'FR | Kids'].map(idOfCategory),
    },
  });
  // What follows the "|" in the address becomes a header, with "%2F" decoded to a slash.
  expect(await list.channels()).toMatchObject([
    {
      id: 5,
      name: 'One',
      guideId: 'One.fr',
      group: 'A',
      address: 'http://h/live/u/p/5.ts',
      headers: { 'User-Agent': 'Box/1' },
    },
  ]);
  expect((await list.guides())?.addresses).toEqual([
    'http://g/a.xml',
    'http://g/b.php?ids=1,2',
    'http://g/c.xml.gz',
    'http://g/d.xml',
  ]);
});

it('reads the guides of a first line that is longer than what else is read', async () => {
  const guides = Array.from(
    { length: 250 },
    (_, at) => `http://guides.example/files/the_guide_of_country_${at}.xml`,
  );
  // The first line has some 14,000 characters, so the cut at 9000 falls inside it. A reader
  // content with the first piece would lose the later guides.
  await using server = await startRawServer((socket) =>
    socket.once('data', async () => {
      const list = `#EXTM3U url-epg="${guides.join(',')}"\n${entry('One', 'http://h/1')}`;
      socket.write(`HTTP/1.1 200 OK\r\n\r\n${list.slice(0, 9000)}`);
      setTimeout(() => socket.end(list.slice(9000)), 50);
    }),
  );
  expect((await new M3uList({ url: server.address }, new SharedLists()).guides())?.addresses).toEqual(guides);
});

it('hangs up soon after a check, which tells how long the provider took, also from a copy', async () => {
  const streams = Array.from({ length: 40 }, (_, at) => entry(`Channel ${at}`, `http://h/${at}.ts`));
  // The server leaves its socket open, so only the client can end the connection. Forty addresses
  // are more than the ten at which `check` stops reading.
  await using server = await startRawServer((socket) =>
    socket.once('data', async () => {
      await wait(200);
      socket.write(`HTTP/1.1 200 OK\r\n\r\n#EXTM3U\n${streams.join('')}`);
    }),
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const list = new M3uList({ url: server.address }, new SharedLists());
  const { status, responseTime } = await list.check();
  expect([status, responseTime! > 190]).toEqual(['ONLINE', true]);
  // An equal time shows that the second check took the stored answer with its original timing.
  expect(await list.check()).toEqual({ status, responseTime });
  expect(server.sockets.size).toBe(1);
  // Each attempt moves the faked clock on by 10 s. The closing of the socket is real and takes a
  // moment longer, hence the repetition.
  await vi.waitFor(() => {
    vi.advanceTimersByTime(10_000);
    expect(server.sockets.size).toBe(0);
  });
});

it('does not take the playlist of a single stream for a list', async () => {
  // It contains "#EXTINF" and an address like a list, so without the test for a single stream it
  // would pass as online.
  await using server = await serve('#EXTM3U\n#EXT-X-TARGETDURATION:4\n#EXTINF:4,\nhttp://h/1.ts\n');
  expect(await new M3uList({ url: server.address }, new SharedLists()).check()).toMatchObject({
    statusReason: 'no_playlist',
  });
});

// The first answer has one whole channel where two are known, and stays short when asked again.
// The second has no entries and fails at the first reading. The expected words fit both errors.
it.each([
  ['part of a known list for the whole', `#EXTM3U\n${entry('One', 'http://h/1')}#EXTINF:-1,Tw`],
  ['a refusal for an empty list', '#EXTM3U\n'],
])('does not take %s', async (_, answer) => {
  await using server = await serve(answer);
  const known = { url: server.address, listSize: { live: 2, vod: 0, series: 0 } };
  await expect(readAll(new M3uList(known, new SharedLists()))).rejects.toThrow('The provider');
});

// An empty array would tell the caller that the provider has no guides, so this has to reject.
it('does not take an empty list for one without guides', async () => {
  await using server = await serve('#EXTM3U\n');
  await expect(new M3uList({ url: server.address }, new SharedLists()).guides()).rejects.toThrow('no list');
});

it('downloads a new list once for all that is read from it, and again to count it anew', async () => {
  let downloads = 0;
  await using server = await startRawServer((socket) =>
    socket.once('data', () => {
      downloads++;
      socket.end(`HTTP/1.1 200 OK\r\n\r\n#EXTM3U url-tvg="http://g/"\n${entry('One', 'http://h/1')}`);
    }),
  );
  const lists = new SharedLists();
  // Every call makes a new client, so whatever is shared must live in `lists`.
  const open = () => new M3uList({ url: server.address }, lists);
  const readNew = () => readAll(open(), { isNew: true });
  // The second reading starts while the new download is still running, and joins it.
  const [{ counts }, channels] = await Promise.all([readNew(), open().channels()]);
  expect([counts.channelCount, channels?.length]).toEqual([1, 1]);
  expect(await open().guides()).toEqual({ addresses: ['http://g/'], shift: null });
  expect(downloads).toBe(1);
  // The earlier download has ended by now, so `isNew` no longer accepts it.
  await readNew();
  expect(downloads).toBe(2);
});
