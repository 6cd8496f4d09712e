import { expect, it } from 'vitest';
import { entryKind } from './m3u/entry_kind.ts';
import { m3uParse } from './m3u/m3u_entries.ts';
import { readPlaylistText } from './m3u/playlist_text.ts';
import {
  NoRows,
  type PlaylistSize,
  type RefusalReason,
  readPortalAnswer,
  readProviderAnswer,
  readProviderRows,
  replaces,
  replacesPlaylist,
  rowsIn,
  shorterSize,
} from './provider_answer.ts';

/** What is read of an answer that arrives in pieces of this length. */
async function readRows(text: string, pieceBytes: number, status = 200) {
  const bytes = new TextEncoder().encode(text);
  async function* arrive() {
    for (let at = 0; at < bytes.length; at += pieceBytes) yield bytes.subarray(at, at + pieceBytes);
  }
  const found: unknown[] = [];
  try {
    for await (const rows of readProviderRows({ status, body: arrive() })) found.push(...rows);
    return found;
  } catch (error) {
    if (!(error instanceof NoRows)) throw error;
    return error.answer.kind === 'refused' ? error.answer.reason : error.answer.kind;
  }
}

const account = (facts: object) => JSON.stringify({ user_info: facts, server_info: { port: '80' } });
const films = Array.from({ length: 3000 }, (_, id) => ({
  id,
  name: `Film ${id} },"5":{ },{`,
  more: [{ id }],
}));
const film = { id: 1 };

it.each<[string, string, unknown[] | RefusalReason | 'unusable', number?]>([
  ['a list', '[{"id":1}]', [film]],
  ['a long list', JSON.stringify(films), films],
  ['a list after a line break', '\r\n [{"id":1}]\n', [film]],
  ['a list after a byte order mark', '\ufeff[{"id":1}]', [film]],
  ['a list with broken rows', '[null,"text",{"id":1},[]]', [film]],
  ['a list whose row numbers have gaps', '\n{"3":{"id":1},"7":null}', [film]],
  ['a long one', JSON.stringify(Object.fromEntries(films.map((row) => [row.id + 5, row]))), films],
  ['an empty list', '[]', []],
  ['an empty list of some servers', 'false', []],
  ['another one', '{}', []],
  ['an expired account', account({ auth: 1, status: 'Expired' }), 'expired'],
  ['an expired account that may not log in', account({ auth: 0, status: 'Expired' }), 'expired'],
  ['a banned account', account({ status: 'Banned' }), 'banned'],
  ['a wrong password', '{"user_info":{"auth":0}}', 'login'],
  ['a good account in place of a list', account({ auth: 1, status: 'Active' }), 'unusable'],
  ['a message', '{"error":"none"}', 'unusable'],
  ['a message with details', '{"error":{"code":5}}', 'unusable'],
  ['a list that is a message', '["Too many requests"]', 'unusable'],
  ['a text', '"OK"', 'unusable'],
  ['nothing', '', 'unusable'],
  ['blanks', ' \n', 'unusable'],
  ['a web page', '<html>Welcome', 'unusable'],
  ['half a list', JSON.stringify(films).slice(0, -40), 'unusable'],
  ['a refused request', '[]', 'request', 403],
  ['a busy server', '[]', 'unusable', 429],
  ['a server that is being repaired', '[]', 'unusable', 503],
])('reads %s', async (_, text, expected, status) => {
  for (const pieceBytes of [1, 999, 2 ** 20])
    if (pieceBytes > 1 || text.length < 999)
      expect(await readRows(text, pieceBytes, status)).toEqual(expected);
});

it('passes on that the connection broke', async () => {
  async function* body() {
    yield new TextEncoder().encode('[{"id":1},{');
    throw new Error('reset');
  }
  const read = async () => {
    for await (const _ of readProviderRows({ status: 200, body: body() }));
  };
  await expect(read()).rejects.toThrow('reset');
});

it.each([
  ['{"info":{"name":"Dune"}}', { kind: 'ok', value: { info: { name: 'Dune' } } }],
  [account({ auth: 1, status: 'Active' }), { kind: 'ok' }],
  [account({ auth: '0' }), { kind: 'refused', reason: 'login' }],
  ['', { kind: 'unusable' }],
  ['<html>', { kind: 'unusable' }],
])('reads a whole answer: %s', (text, expected) => {
  expect(readProviderAnswer({ status: 200, bytes: new TextEncoder().encode(text) })).toMatchObject(expected);
});

it.each([
  ['{"js":{"token":"A"}}', 200, { kind: 'ok', js: { token: 'A' } }],
  ['{"js":false}', 200, { kind: 'ok', js: false }],
  ['\r\nAuthorization failed.', 200, { kind: 'refused' }],
  ['', 403, { kind: 'refused' }],
  ['{"token":"A"}', 200, { kind: 'unusable' }],
  ['<html>', 200, { kind: 'unusable' }],
  ['{"js":[]}', 503, { kind: 'unusable' }],
])('reads an answer of a portal: "%s" with status %i', (text, status, expected) => {
  expect(readPortalAnswer({ status, bytes: new TextEncoder().encode(text) })).toMatchObject(expected);
});

it.each([
  [[film, null], [film]],
  [{ 3: film }, [film]],
  [[], []],
  [false, []],
  [{ error: 'none' }, null],
  [['Too many requests'], null],
  [{ user_info: { auth: 1 } }, null],
])('finds the rows in %j', (list, rows) => expect(rowsIn(list)).toEqual(rows));

it.each([
  [0, 0, true],
  [0, 5, true],
  [9, 5, true],
  [9, 0, false],
])('with %i rows known, a list of %i takes their place: %s', (known, fresh, expected) => {
  expect(replaces(known, fresh)).toBe(expected);
});

const LIST = Array.from({ length: 900 }, (_, at) => {
  const [name, address] = (
    [
      [`Channel ${at}`, `http://h/u/p/${at}`],
      [`Film ${at}`, `http://h/movie/u/p/${at}.mkv`],
      [`Show ${at % 37} S01E${at}`, `http://h/series/u/p/${at}.mkv`],
    ] as const
  )[Math.floor(at / 300)]!;
  return `#EXTINF:-1 group-title="A",${name}\n${address}\n`;
}).join('');

async function sizeOf(list: string) {
  async function* body() {
    yield new TextEncoder().encode(list);
  }
  const counts = { live: 0, vod: 0, episodes: 0 };
  const series = new Set<string>();
  const batches = m3uParse(readPlaylistText(body()));
  let batch = await batches.next();
  for (; !batch.done; batch = await batches.next())
    for (const entry of batch.value) {
      const kind = entryKind(entry);
      counts[({ live: 'live', film: 'vod', episode: 'episodes' } as const)[kind.kind]]++;
      if (kind.kind === 'episode') series.add(kind.series);
    }
  return { ...counts, series: series.size, end: batch.value };
}

it('never loses more than a tenth to a list that is cut off, wherever that is', async () => {
  const known = await sizeOf(LIST);
  expect(known).toEqual({ live: 300, vod: 300, episodes: 300, series: 37, end: 'whole' });
  const places = Array.from({ length: 1000 }, (_, at) => Math.floor(((at + 0.5) * LIST.length) / 1000));
  const sizes = await Promise.all(places.map((place) => sizeOf(LIST.slice(0, place))));
  const isNearlyWhole = ({ live, vod, series }: Awaited<ReturnType<typeof sizeOf>>) =>
    live >= 270 && vod >= 270 && series >= 33;
  for (const [at, first] of sizes.entries()) {
    if (replacesPlaylist(known, first)) expect(isNearlyWhole(first)).toBe(true);
    const second = sizes.at(at - 7)!;
    if (replacesPlaylist(known, second, first)) expect(isNearlyWhole(second)).toBe(true);
    // The next answer may be whole again.
    expect(replacesPlaylist(known, known, first)).toBe(true);
  }
});

it.each([
  ['ends like the known one', { end: 'whole' }, null, 0, true],
  ['has no last line break any more', { end: 'open' }, null, 0, false],
  ['comes the same way at once', { end: 'open' }, { end: 'open' }, 1, false],
  ['comes the same way ten minutes later', { end: 'open' }, { end: 'open' }, 10, true],
  ['comes with another count', { end: 'open' }, { end: 'open', vod: 298 }, 10, false],
  ['breaks off elsewhere', { end: 'open' }, { end: 'cut' }, 10, false],
  ['has lost much, and breaks off', { end: 'cut', vod: 100 }, { end: 'cut', vod: 100 }, 10, false],
] as const)(
  'a list with fewer films that %s: %s, %s, %s minutes → %s',
  (_, facts, before, minutes, isTaken) => {
    const known: PlaylistSize = { live: 300, vod: 300, series: 37, episodes: 300, end: 'whole' };
    const fresh = { ...known, vod: 299, ...facts };
    const since = Date.now() - minutes * 60_000;
    const shorter = before && shorterSize({ ...known, vod: 299, ...before }, null, since);
    expect(replacesPlaylist(known, fresh, shorter)).toBe(isTaken);
    // The time of the first one counts, however often it comes.
    expect(shorterSize(fresh, shorterSize(fresh, null, since))).toMatchObject({ since });
  },
);

it('takes a list that has really shrunk when it comes twice, and any first one', async () => {
  const known = await sizeOf(LIST);
  const noSeries = await sizeOf(LIST.slice(0, LIST.indexOf('#EXTINF:-1 group-title="A",Show')));
  expect(noSeries).toMatchObject({ vod: 300, series: 0 });
  const oneLess = { ...noSeries, live: 298 };
  const verdicts = [undefined, noSeries, oneLess, { ...noSeries, live: 290 }].map((before) =>
    replacesPlaylist(known, noSeries, before),
  );
  expect(verdicts).toEqual([false, true, true, false]);
  expect(replacesPlaylist(null, await sizeOf(LIST.slice(0, 999)))).toBe(true);
  // A few titles less are nothing to wonder at, unless the list ends in the middle of an entry. Some always do.
  const fewer = { ...known, vod: 290 };
  expect(replacesPlaylist(known, fewer)).toBe(true);
  expect(replacesPlaylist(known, { ...fewer, end: 'cut' }, fewer)).toBe(false);
  expect(replacesPlaylist({ ...known, end: 'cut' }, { ...fewer, end: 'cut' })).toBe(true);
});
