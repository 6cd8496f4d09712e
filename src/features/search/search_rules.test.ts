import { expect, it, vi } from 'vitest';
import type { Programme } from '#features/catalogue';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { isWishSentence, readQuery, scoreLabelMatch, searchLabel } from '#text/search_text.ts';
import { searchGuideProgrammes } from './services/guide_lines.ts';
import {
  type FoundEntry,
  NO_RESULTS,
  phoneBestMatch,
  rankTitles,
  type SmartSearchItem,
} from './services/search_hits.ts';
import { foldLabels } from './services/search_jobs.ts';
import type { SearchWork } from './services/search_work.ts';
import { NO_ANSWER, shouldOfferMoodRoulette } from './services/smart_search_answer.ts';
import { LabelIndex } from './stores/label_index.ts';
import { shouldAskMoodFirst } from './stores/search_session.ts';

it.each([
  ['top gun maverick', 'Top Gun: Maverick'],
  ['spider man', 'Spider-Man: No Way Home'],
  ['spiderman', 'Spider Man'],
  ['john wick chapter 4', 'John Wick 4'],
  ['dune part two', 'Dune : Part 2'],
  ['dune part 2', 'Dune Part Two'],
  ['amelie', "Le Fabuleux Destin d'Amélie Poulain"],
  ['tom & jerry', 'Tom et Jerry'],
  ['swat', 'S.W.A.T.'],
  ['911', '9-1-1'],
  ['ertugrul', 'Diriliş: Ertuğrul'],
  ['wall e', 'WALL·E'],
  ['canal plus', 'CANAL+ Sport'],
  ['canal+', 'Canal Plus'],
  ['sat1', 'SAT.1'],
  ['l equipe', "L'Équipe"],
  ['lequipe', "L'Équipe"],
  ['bbc 1', 'BBC ONE'],
  ['tf 1', 'TF1'],
  ['الفيل', 'الفِيل الأزرق'],
  ['матч 1', 'RU: Матч 1'],
  ['الكأس 1', 'AR: قناة الكأس 1'],
  ['ερτ 1', 'GR: ΕΡΤ1'],
  ['日本テレビ', 'JP: 日本テレビ'],
  ['recep ivedik', 'Recep İvedik'],
  ['tvn24', 'PL: TVN 24 HD'],
  ['lalaland', 'La La Land'],
  ['les 3 mousquetaires', 'Les Trois Mousquetaires'],
  ['runner bla', 'Blade Runner'],
  ['breaking bad s02', 'Breaking Bad'],
  ['breaking bad season 2', 'Breaking Bad'],
  ['dark staffel 2 folge 3', 'Dark'],
  ['season', 'Open Season'],
])('finds with "%s" the name "%s"', (query, name) =>
  expect(scoreLabelMatch(readQuery(query), searchLabel(name))).toBeGreaterThan(0),
);

it('also finds what only the provider says, and ranks whole titles first', () => {
  const score = (name: string, providerNames?: string) =>
    scoreLabelMatch(readQuery('dune'), searchLabel(name, providerNames));
  const scores = ['Dune', 'Dune Part Two', 'The Dune Saga', 'Fondune', 'Arena'].map((name) => score(name));
  expect(scores).toEqual([...scores].sort((a, b) => b - a));
  expect(scores.at(-1)).toBe(0);
  expect(score('Sable', 'FR - DUNE 4K')).toBeGreaterThan(0);
  expect(scoreLabelMatch(readQuery('tf1 4k'), searchLabel('TF1', '4K FHD'))).toBeGreaterThan(0);
  expect(score("Anatomie d'une chute")).toBe(0);
  expect(scoreLabelMatch(readQuery('dune avatar'), searchLabel('Dune'))).toBe(0);
  expect(scoreLabelMatch(readQuery('матч 1'), searchLabel('Кино 1'))).toBe(0);
});

it.each([
  ['dune 2', 'Dune : Deuxième partie', 'Dune (2021)'],
  ['gladiator 2', 'Gladiator II (2024)', 'Gladiator (2000)'],
  ['naruto s02', 'Naruto S02', 'Naruto'],
])('ranks for "%s" the name "%s" above "%s"', (query, first, second) => {
  const [best, other] = [first, second].map((name) => scoreLabelMatch(readQuery(query), searchLabel(name)));
  expect(other).toBeGreaterThan(0);
  expect(best).toBeGreaterThan(other!);
});

it.each([
  ['the last of the valley', true],
  ['film pour rire', true],
  ['film pour, rire', false],
  ['un film', false],
])('takes "%s" for a wish: %s', (text, expected) => expect(isWishSentence(text)).toBe(expected));

it.each([
  ['ab', 'wish', true, true, false],
  ['abc', 'title', true, false, true],
  ['film pour rire', null, null, false, true],
  ['film pour rire', 'title', false, false, false],
  ['abc', 'title', false, true, true],
  ['abc', 'team', false, true, false],
])('offers the roulette for "%s" (%s, %s, nothing found: %s): %s', (query, intent, show, nothing, expected) =>
  expect(shouldOfferMoodRoulette(query, { intent, showMoodRoulette: show }, nothing)).toBe(expected),
);

it.each([
  ['the lord of the rings', false],
  ['the lord of the ri', false],
  ['a lord with many rings', true],
])('asks the mood roulette for "%s": %s', (text, expected) => {
  const film = {
    kind: 'movie',
    names: ['The Lord of the Rings: The Two Towers'],
  } as unknown as SmartSearchItem;
  const state = { text, phase: 'settled', awaited: null, hasOnlySimilar: false, hasFailed: false } as const;
  const answer = { ...NO_ANSWER, intent: 'wish' };
  const results = { ...NO_RESULTS, movies: [film] };
  expect(shouldAskMoodFirst({ ...state, results, answer, programmes: [] })).toBe(expected);
});

it('takes the title that is called like the query for the best match, whatever else begins so', () => {
  const [film, series] = ['Office Uprising', 'The Office (UK)'].map(
    (name) => ({ names: [name] }) as unknown as SmartSearchItem,
  );
  const results = { ...NO_RESULTS, movies: [film!], series: [series!] };
  expect(phoneBestMatch(results, 'the office')).toBe(series);
  expect(phoneBestMatch(results, 'office up')).toBe(undefined);
  expect(phoneBestMatch({ ...results, series: [] }, 'the office')).toBe(film);
});

it('folds a list once, keeps the best match of each visible title, and searches the old list until the new one is ready', async () => {
  const run = vi.fn((_: string, input: Parameters<typeof foldLabels>[0]) => foldLabels(input));
  const index = new LabelIndex<{ name: string; displayName?: string }>(
    { run } as unknown as SearchWork,
    () => {},
  );
  const filler = Array.from({ length: 40 }, (_, at) => ({ name: `Fondune ${at}` }));
  const dune = { name: 'Dune' };
  const copies = [{ name: 'Dune 1' }, dune, { name: 'Dune 4K' }];
  const list = [...filler, { name: 'Dune hidden' }, { name: 'X', displayName: 'Düne 2' }, ...copies];
  const titleOf = (item: { name: string }) =>
    item.name.includes('hidden') ? null : copies.includes(item) ? dune : item;
  const find = () => index.rankLabelMatches(readQuery('dune'), 3, titleOf).map(({ name }) => name);
  await Promise.all([index.update(list), index.update(list)]);
  await index.update(list);
  expect(run).toHaveBeenCalledTimes(1);

  const updates = [index.update([{ name: 'Dune overtaken' }]), index.update([{ name: 'Dune new' }])];
  expect(find()).toEqual(['Dune', 'X', 'Fondune 0']);
  await Promise.all(updates);
  expect(find()).toEqual(['Dune new']);
});

it.each([
  ['runner bla', 'Blade Runner'],
  ['tf 1', 'TF1'],
  ['unner', 'Blade Runner'],
  ['матч 1', 'RU: Матч 1'],
])('finds with "%s" the name "%s" in a list', async (query, name) => {
  const work = { run: (_: string, input: Parameters<typeof foldLabels>[0]) => foldLabels(input) };
  const index = new LabelIndex<{ name: string }>(work as unknown as SearchWork, () => {});
  await index.update([{ name: 'Arena' }, { name }]);
  expect(index.rankLabelMatches(readQuery(query), 3)).toEqual([{ name }]);
});

it.each([
  ['interstelar', 'Interstellar'], // missing
  ['intersttellar', 'Interstellar'], // too many
  ['interstallar', 'Interstellar'], // wrong
  ['interstella', 'Interstellar'],
  ['inceptoin', 'Inception'], // swapped
  ['matirx reloded', 'The Matrix Reloaded'],
  ['tvn 24', null], // short words and numbers have to be right
  ['blade gunner', null],
])('offers for "%s" the similar name %s', async (query, name) => {
  const work = { run: (_: string, input: Parameters<typeof foldLabels>[0]) => foldLabels(input) };
  const index = new LabelIndex<{ name: string }>(work as unknown as SearchWork, () => {});
  const names = ['Blade Runner', 'TVP 24', 'The Matrix', 'The Matrix Reloaded', 'Inception', 'Interstellar'];
  await index.update(names.map((each) => ({ name: each })));
  expect(index.rankSimilarLabels(readQuery(query), 3)).toEqual(name === null ? [] : [{ name }]);
});

it('finds one programme of the next day per visible channel, the earliest first', () => {
  const at = (hour: number) => new Date(hour * 3_600_000);
  const show = (title: string, hour: number) =>
    ({ title, startTime: at(hour), endTime: at(hour + 2) }) as Programme;
  const channels = [1, 2, 3, 4].map((streamId) => ({ streamId, name: `TV ${streamId}` }) as LiveChannel);
  const liveTv = {
    heldProgrammes: new Map([
      [1, [show('News ended', 1), show('Evening News', 20), show('Late News', 23)]],
      [2, [show('News now', 9)]],
      [3, [show('News too late', 40)]],
      [4, [show('Hidden News', 9)]],
    ]),
    channelByStreamId: (streamId: number) => channels[streamId - 1]!,
    visibleChannels: () => channels.slice(0, 3),
  };
  expect(searchGuideProgrammes(liveTv, 'news', +at(10))).toMatchObject([
    { title: 'News now', isLive: true, streamId: 2, pickVersion: true },
    { title: 'Evening News', isLive: false, channelName: 'TV 1' },
  ]);
});

it('does not move the titles that are shown when film data adds others', () => {
  const names = ['The Island in Exile', 'The Island in Room 12', 'En feu', 'Seul'];
  const rows = names.map((name, id) => ({ stream_id: id + 1, name }));
  const [listed, longer, foreign, exact] = groupRows('movie', rows);
  const own = [listed!, longer!].map((entry) => ({ entry, names: [] }));
  const late = [
    { entry: foreign!, names: ['The Island on Fire'] },
    { entry: exact!, names: ['The Island'] },
  ];
  const rank = (found: FoundEntry[]) =>
    rankTitles(found, readQuery('the island'), (entry) => entry).movies.map(({ item }) => item);
  expect(rank(own)).toEqual([listed, longer]);
  expect(rank([...own, ...late])).toEqual([exact, listed, longer, foreign]);
});
