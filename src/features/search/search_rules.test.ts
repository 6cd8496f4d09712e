import { expect, it, vi } from 'vitest';
import type { Programme } from '#features/catalogue';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { LabelIndex } from './providers/label_index.ts';
import { searchGuideProgrammes } from './services/guide_lines.ts';
import { foldLabels } from './services/search_jobs.ts';
import { foldSearchText, isWishSentence, scoreLabelMatch } from './services/search_text.ts';
import type { SearchWork } from './services/search_work.ts';
import { shouldOfferMoodRoulette } from './services/smart_search_answer.ts';

it.each([
  [' DUNE ', 'dune', 1096],
  ['Dune Part Two', 'dune', 787],
  ['The Dune Saga', 'dune', 587],
  ['Fondune', 'dune', 293],
  ['Cœur d’Élite', 'elite', 287],
  ['Straße', 'strasse', 1093],
  ['Arena', 'dune', 0],
])('scores "%s" for "%s"', (label, key, score) =>
  expect(scoreLabelMatch(key, foldSearchText(label), '')).toBe(score),
);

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

it('folds a list once, keeps the best visible matches, and searches the old list until the new one is ready', async () => {
  const run = vi.fn((_: string, input: { labels: string[] }) => foldLabels(input));
  const index = new LabelIndex<{ name: string; displayName?: string }>(
    { run } as unknown as SearchWork,
    () => {},
  );
  const filler = Array.from({ length: 40 }, (_, at) => ({ name: `Fondune ${at}` }));
  const list = [...filler, { name: 'Dune hidden' }, { name: 'X', displayName: 'Düne 2' }, { name: 'Dune' }];
  const find = () =>
    index.rankLabelMatches('dune', 3, ({ name }) => !name.includes('hidden')).map(({ name }) => name);
  await Promise.all([index.update(list), index.update(list)]);
  await index.update(list);
  expect(run).toHaveBeenCalledTimes(1);

  const updates = [index.update([{ name: 'Dune overtaken' }]), index.update([{ name: 'Dune new' }])];
  expect(find()).toEqual(['Dune', 'X', 'Fondune 0']);
  await Promise.all(updates);
  expect(find()).toEqual(['Dune new']);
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
    { title: 'News now', isLive: true, streamId: 2, pickVariant: true },
    { title: 'Evening News', isLive: false, channelName: 'TV 1' },
  ]);
});
