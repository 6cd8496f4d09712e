import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import type { WatchProgressItem } from '#features/library';
import { episodeLengthLabel, episodeProgressState } from './episode_rules.ts';
import { mergeRelatedTitles } from './title_lists.ts';
import { formatRuntime } from './watch_labels.ts';

const t = ((_: string, values: object) => Object.values(values).join(':')) as TFunction;
const at = (positionMs: number, durationMs = 100): WatchProgressItem => ({
  streamId: 1,
  mediaType: 'episode',
  title: 'Lost',
  positionMs,
  durationMs,
  updatedAt: 0,
});

it.each([
  [at(91), { watched: false, inProgress: true, fraction: 0.91 }],
  [at(92), { watched: true, inProgress: false, fraction: 0.92 }],
  [at(5000, 0), { watched: false, inProgress: true, fraction: 0 }],
  [at(0), { watched: false, inProgress: false, fraction: 0 }],
])('reads the progress of an episode row (%#)', (entry, state) => {
  expect(episodeProgressState(entry)).toEqual(state);
});

it.each([
  [50, '40'],
  [135, '2:05'],
])('says what is left after 10 of %i minutes', (minutes, text) => {
  expect(formatRuntime(t, at(10 * 60_000, minutes * 60_000))).toBe(text);
});

it('lists a whole collection first, and fills up to the limit without repeats', () => {
  const merge = (first: number[]) =>
    mergeRelatedTitles({ first, fill: [1, 2, 7, 8, 9], own: 1, keyOf: (id) => id, limit: 3 });
  expect(merge([1, 2])).toEqual([2, 7, 8]);
  expect(merge([2, 3, 4, 5])).toEqual([2, 3, 4, 5]);
});

it.each([
  ['00:27:00', '27'],
  ['01:05:00', '1:05'],
  ['about an hour', 'about an hour'],
  ['', ''],
])('writes the length of an episode that a provider gives as "%s"', (duration, label) => {
  expect(episodeLengthLabel(t, { duration })).toBe(label);
});
