/*
 * Runs buildCatalogue on playlists held in memory and checks the JSON files that it leaves on a
 * test platform. Nearly every test goes through catalogueOf, which encodes the text, hands it over
 * as one piece, reads all the files back and returns them parsed. The tests mostly look numbers up
 * in one file and use them in another, since rows, addresses and episode details belong together
 * only by their ids. The platform is made anew before each test and disposed of after it, so no
 * catalogue carries over.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import type { FilePath } from '#platform/contract.ts';
import { buildCatalogue } from './build_catalogue.ts';
import { catalogueFiles, SHARDS } from './catalogue_files.ts';

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeEach(async () => {
  platform = await createTestPlatform();
});
afterEach(() => platform.dispose());

const jsonOf = async (path: FilePath) =>
  JSON.parse(new TextDecoder().decode(await platform.files.read(path)));

/** Builds a playlist's catalogue and returns its content. */
async function catalogueOf(playlist: string | Uint8Array) {
  // Bytes pass through as they are, so that a test can hand over text that is not valid UTF-8.
  const bytes = typeof playlist === 'string' ? new TextEncoder().encode(playlist) : playlist;
  // A generator can be read only once. The callback below therefore calls this function at each
  // opening, which gives a second pass the whole playlist again.
  async function* pieces() {
    yield bytes;
  }
  const question = { directory: 'cache/built', savedAt: 5, key: 'k' } as const;
  const tools = { ...platform, signal: new AbortController().signal };
  // With `isWhole` false, the end that is recorded comes from the parser. No known catalogue is
  // given, so the size is not compared with an earlier one. The returned directory has to be used
  // from here on, because after a second pass it is "cache/built-2" and not the one that was asked
  // for.
  const { directory, counts } = await buildCatalogue(question, tools, async () => ({
    isWhole: false,
    pieces: pieces(),
  }));
  const files = catalogueFiles(directory);
  const addresses: Record<string, string> = {};
  const details: Record<string, { episodes: Record<string, Record<string, unknown>[]> }> = {};
  for (let shard = 0; shard < SHARDS; shard++) {
    const inShard = await jsonOf(files.urls(shard));
    // A reader finds the file by the remainder alone: 130 % 64 is 2, so the address of stream 130
    // has to be in urls_2.json.
    for (const id of Object.keys(inShard)) expect(Number(id) % SHARDS).toBe(shard);
    Object.assign(addresses, inShard);
    Object.assign(details, await jsonOf(files.seriesInfo(shard)));
  }
  expect(await jsonOf(files.meta)).toMatchObject({ v: 1, savedAt: 5, key: 'k', counts });
  const [live, liveUrls, films, series, categories] = await Promise.all(
    [files.live, files.liveUrls, files.vod, files.series, files.categories].map(jsonOf),
  );
  return { counts, live, liveUrls, films, series, categories, addresses, details };
}
/**
 * The facts go between the duration and the comma, as attributes do in a playlist. The closing
 * line break lets entries be joined without a separator.
 */
const entry = (name: string, address: string, facts = '') => `#EXTINF:-1 ${facts},${name}\n${address}\n`;

it('files channels, films and episodes, each with its address', async () => {
  const harbour = 'http://h/series/u/p';
  const catalogue = await catalogueOf(`#EXTM3U
#EXTINF:-1 tvg-id="one.fr" tvg-logo="http://l/1.png" group-title="News",One HD
http://h/live/u/p/130.ts
#EXTINF:-1 group-title="Films",The Island (2019)
http://h/movie/u/p/130.mkv
${entry('The Harbour S02E01', `${harbour}/66.mkv`, 'group-title="Drama"')}
${entry('The Harbour S01 E02 - Storm', `${harbour}/65.mkv`, 'tvg-logo="http://l/2.png" group-title="Drama"')}
${entry('The Harbour 1x01', `${harbour}/64.mp4`, 'group-title="Drama"')}`);
  // The three episodes make one series, although their marks are written in two ways, "S02E01" and
  // "1x01".
  expect(catalogue.counts).toEqual({ live: 1, vod: 1, series: 1, episodes: 3 });
  // Category ids are looked up by kind and not written down, so the test does not depend on how
  // they are made.
  const [news, films, drama] = ['live', 'vod', 'series'].map((kind) => catalogue.categories[kind][0]);
  expect([news, films, drama].map(({ category_name }) => category_name)).toEqual(['News', 'Films', 'Drama']);
  expect(catalogue.live).toEqual([
    {
      stream_id: 130,
      name: 'One HD',
      stream_icon: 'http://l/1.png',
      epg_channel_id: 'one.fr',
      category_id: news.category_id,
    },
  ]);
  expect(catalogue.liveUrls).toEqual({ 130: 'http://h/live/u/p/130.ts' });
  expect(catalogue.films).toEqual([
    {
      stream_id: 130,
      name: 'The Island (2019)',
      stream_icon: '',
      container_extension: 'mkv',
      category_id: films.category_id,
    },
  ]);
  // The channel with number 130 is missing here because channels have a file of their own. That is
  // why a film can have the same number without either address replacing the other.
  expect(catalogue.addresses).toEqual({
    130: 'http://h/movie/u/p/130.mkv',
    64: `${harbour}/64.mp4`,
    65: `${harbour}/65.mkv`,
    66: `${harbour}/66.mkv`,
  });
  const [series] = catalogue.series;
  // The cover comes from the second episode in the list, the only one of the three with a logo.
  expect(series).toMatchObject({ name: 'The Harbour', cover: 'http://l/2.png' });
  const { episodes } = catalogue.details[series.series_id]!;
  const facts = Object.entries(episodes).map(([season, list]) => [
    season,
    list.map(({ id, episode_num, title, direct_source }) => [id, episode_num, title, direct_source]),
  ]);
  // The playlist names 66, 65 and 64 in this order, yet seasons and episodes have to come out
  // ascending. Words after the mark become the title, as in "Storm"; without any, the full name
  // stays.
  expect(facts).toEqual([
    [
      '1',
      [
        ['64', 1, 'The Harbour 1x01', `${harbour}/64.mp4`],
        ['65', 2, 'Storm', `${harbour}/65.mkv`],
      ],
    ],
    ['2', [['66', 1, 'The Harbour S02E01', `${harbour}/66.mkv`]]],
  ]);
});

it('gives films without a group a category, so that they can be browsed', async () => {
  // Unlike a channel, which may have no category at all, a film without a group belongs to a
  // category whose name is empty.
  const { films, categories } = await catalogueOf(`#EXTM3U\n${entry('Dune', 'http://h/movie/u/p/1.mkv')}`);
  expect(categories.vod).toEqual([{ category_id: films[0].category_id, category_name: '' }]);
});

it('reads letters of old programs and letters that were cut', async () => {
  // Each letter becomes one byte, as in Latin-1. The "é" is then 0xE9 followed by "l", which is
  // not valid UTF-8, so the reader has to notice the older encoding without being told.
  const latin = Uint8Array.from(entry('Téléfilm', 'http://h/1'), (letter) => letter.charCodeAt(0));
  expect((await catalogueOf(latin)).live[0].name).toBe('Téléfilm');
  const whole = new TextEncoder().encode(`\ufeff#EXTM3U\n${entry('Été à Orsayé', 'http://h/1')}`);
  // The name has 12 letters but 16 bytes, since four of them take two bytes. It starts one byte
  // after the comma, so its last "é" starts at 1 + 11 + 3 = 15: eleven letters lie before it,
  // three of them with an extra byte.
  const at = whole.indexOf(0x2c) + 'Été à Orsayé'.length + 3;
  // Drops the second byte of that "é". The lone first byte must become one replacement character,
  // and must not make the whole list count as Latin-1.
  const cut = whole.filter((_, index) => index !== at + 1);
  expect((await catalogueOf(cut)).live[0].name).toBe('Été à Orsay\ufffd');
});

it('writes any name as it came, also across the pieces in which a long list is read and written', async () => {
  // Up to eight two-byte letters shift what follows, so that characters of several bytes land on
  // many different offsets. The middle character is in turn a quote, a backslash, a tab, a control
  // character, a slash and a wide symbol: entry 11 is "éé◉😀 11".
  const names = Array.from({ length: 4000 }, (_, at) =>
    `${'é'.repeat(at % 9)}${'"\\\t\x01/◉'[at % 6]}😀 ${at}`.trim(),
  );
  // One name of 200,000 characters stands between short ones.
  names[2000] = 'Long'.repeat(50_000);
  // The quote and the backslash at the end have to be escaped in the JSON of the address files
  // too.
  const addresses = names.map((_, at) => `http://h/movie/u/p/${at}.mkv?a="\\`);
  const catalogue = await catalogueOf(names.map((name, at) => entry(name, addresses[at]!)).join(''));
  expect(catalogue.films.map(({ name }: { name: string }) => name)).toEqual(names);
  // An object lists whole-number keys in ascending order, so the addresses come back in playlist
  // order although they were merged from 64 files.
  expect(Object.values(catalogue.addresses)).toEqual(addresses);
});

it('gives each stream one number, the same at each reading', async () => {
  const lines = [
    entry('One', 'http://a/u/p/5.ts'),
    // Another provider's fifth stream, in a list put together by hand.
    entry('Two', 'http://b/u/p/5.ts'),
    entry('Three', 'http://a/u/p/6.ts'),
    entry('Four', 'http://c/four.m3u8'),
    entry('Film', 'http://a/movie/u/p/7.mkv'),
    entry('Series S01E01', 'http://a/series/u/p/7.mkv'),
  ];
  const numbersOf = async (playlist: readonly string[]) => {
    const { live, liveUrls, addresses, series } = await catalogueOf(playlist.join(''));
    expect(live.map(({ stream_id }: { stream_id: number }) => liveUrls[stream_id])).toHaveLength(4);
    // Turned round to address and number, the results of two readings can be compared whatever the
    // order of the lists.
    const byAddress = Object.entries({ ...liveUrls, ...addresses }).map(([id, address]) => [address, id]);
    return { ...Object.fromEntries(byAddress), series: series[0].series_id };
  };
  const numbers = await numbersOf(lines);
  // No other channel claims 6, so it stays as the address has it.
  expect(numbers['http://a/u/p/6.ts']).toBe('6');
  expect(Object.values(numbers).every((id) => Number.isSafeInteger(Number(id)))).toBe(true);
  // Four channels, a film, an episode and the series itself make seven. The two fives, and the
  // sevens of film and episode, must have been told apart.
  expect(new Set(Object.values(numbers)).size).toBe(7);
  // A number must not depend on which of two rivals comes first, or a provider that reorders its
  // list would change it.
  expect(await numbersOf(lines.toReversed())).toEqual(numbers);
});

it('keeps streams apart whose addresses differ in the query alone', async () => {
  const addresses = ['one', 'two'].map((name) => `http://h/play/hls/0.m3u8?channel=${name}`);
  const { live, liveUrls } = await catalogueOf(addresses.map((address) => entry('Arena', address)).join(''));
  expect(live.map(({ stream_id }: { stream_id: number }) => liveUrls[stream_id])).toEqual(addresses);
});

it('gathers episodes that lie far apart', async () => {
  const names = Array.from({ length: 120 }, (_, index) => `Series ${index}`);
  // All second episodes come before all first ones, so the two of a series are 120 entries apart
  // and in the wrong order.
  const episodes = [2, 1].flatMap((number) =>
    names.map((name) => entry(`${name} S01E0${number}`, `http://h/${name}/${number}.mkv`)),
  );
  const { counts, series, details } = await catalogueOf(episodes.join(''));
  expect(counts).toMatchObject({ series: 120, episodes: 240 });
  expect(series.map(({ name }: { name: string }) => name)).toEqual(names);
  for (const { series_id } of series)
    expect(details[series_id]!.episodes['1']!.map(({ episode_num }) => episode_num)).toEqual([1, 2]);
});

it('makes one series of episodes that have no mark like "S01E01"', async () => {
  const rows = [
    ...['Naruto 001', 'Naruto 002 VOSTFR', 'Naruto 010', 'باب الحارة الحلقة 2', 'باب الحارة الحلقة 1'],
    ...[
      'Кухня 1 сезон 5 серия',
      'Кухня 2 сезон 1 серия',
      'Lupin Saison 1 Episode 3',
      'Lupin Saison 1 Episode 1',
    ],
    ...[
      'Narcos Season 2 Episode 4',
      'Narcos Season 2 Episode 5',
      'Room 104',
      'S.W.A.T. S01E01',
      'S.W.A.T. S01E02',
    ],
  ].map((name, at) => entry(name, `http://h/series/u/p/${at + 1}.mkv`));
  // These names end in numbers as well, but their addresses say that they are films. "Room 104" is
  // in both lists for this reason.
  const films = ['Apollo 13', 'Room 104', 'Ocean 8', 'Star Wars Episode 4'].map((name, at) =>
    entry(name, `http://h/movie/u/p/${at + 100}.mkv`),
  );
  const { counts, series, details } = await catalogueOf([...rows, ...films].join(''));
  expect(counts).toMatchObject({ vod: 4, series: 7, episodes: 14 });
  const episodesOf = ({ series_id }: { series_id: number }) =>
    Object.entries(details[series_id]!.episodes).flatMap(([season, list]) =>
      list.map(({ episode_num }) => `${season}x${episode_num}`),
    );
  // A number counts as an episode where several names share the rest, as with "Naruto". "Room 104"
  // stands alone, so it keeps its full name and becomes episode 1.
  expect(series.map((row: { name: string; series_id: number }) => [row.name, ...episodesOf(row)])).toEqual([
    ['Naruto', '1x1', '1x2', '1x10'],
    ['باب الحارة', '1x1', '1x2'],
    ['Кухня', '1x5', '2x1'],
    ['Lupin', '1x1', '1x3'],
    ['Narcos', '2x4', '2x5'],
    ['Room 104', '1x1'],
    ['S.W.A.T.', '1x1', '1x2'],
  ]);
});

it('finds the series of episodes that only their group names', async () => {
  // These addresses say neither film nor series, so name and group have to decide. "TEMP 1 CAP 8"
  // comes twice and belongs to two series by its group, while "12 Monkeys" stays a film because
  // its group does not repeat the name.
  const { counts, series, details } = await catalogueOf(
    [
      ['Daredevil (2015) : Season # 2 : Episode # 12', 'Marvel'],
      ['Daredevil (2015) : Season # 1 : Episode # 1', 'Marvel'],
      ['Gomorra Stagione 1 Episodio 2', 'Serie'],
      ['TEMP 1 CAP 8', 'Ezel'],
      ['TEMP 1 CAP 8', 'Dark'],
      ['01 Chico Bento', 'Chico Bento'],
      ['02 Chico Bento', 'Chico Bento'],
      ['12 Monkeys', 'Films'],
    ]
      .map(([name, group], at) => entry(name!, `http://h/${at}.mp4`, `group-title="${group}"`))
      .join(''),
  );
  expect(counts).toMatchObject({ vod: 1, series: 5, episodes: 7 });
  const seasonsOf = (id: number) => Object.keys(details[id]!.episodes).join();
  expect(
    series.map((row: { name: string; series_id: number }) => [row.name, seasonsOf(row.series_id)]),
  ).toEqual([
    ['Daredevil (2015)', '1,2'],
    ['Gomorra', '1'],
    ['Ezel', '1'],
    ['Dark', '1'],
    ['Chico Bento', '1'],
  ]);
});

// The page holds both an entry mark and an address, so finding those somewhere in the text is not
// enough to make it a playlist.
it.each([
  ['a page for people', '<!doctype html>\n<html>#EXTINF\nhttp://h/1.ts</html>', 'format'],
  ['nothing', '', 'format'],
  ['a list without entries', '#EXTM3U\n', 'format'],
  ['a line without end', 'x'.repeat(3_000_000), 'format'],
])('makes no catalogue of %s', async (_, playlist, code) => {
  await expect(catalogueOf(playlist)).rejects.toMatchObject({ code });
  // A failed build does not delete its folder; that is left to the caller. What counts is that the
  // metadata file is missing, without which the folder is no catalogue.
  expect(await platform.files.facts(catalogueFiles('cache/built').meta)).toBeNull();
});
