/*
 * Feeds small series documents to parseXtreamSeriesInfo and checks which season, number and title
 * each episode ends up with. Ids come from a row's place in the input, so the expected ids show
 * which of several rows was kept and how they were sorted. The first table stays within one
 * season, and the later tests split or count seasons.
 */
import { expect, it } from 'vitest';
import { parseXtreamSeriesInfo } from '../xtream/series_info.ts';
import { countSeasons } from './series_detail.ts';

const episode = (episode_num: number | string | undefined, title: string, at: number) => ({
  id: `${at + 1}`,
  episode_num,
  title,
});

// Rows are number and title; results are number, title and id. By the rules of seasonEpisodes, two
// rows numbered 1 whose titles come down to nothing are one episode, and the 4K one wins, hence id
// 2. A row seen first stays unless a later one ranks better, hence id 3 for episode 2. When all
// numbers are 0, the places 1, 2 and 3 are used instead, but a 0 beside a 1 counts as a number and
// stays with the special.
it.each<[what: string, rows: [number | string | undefined, string][], shown: [number, string, id: string][]]>(
  [
    [
      'in order',
      [
        [3, 'C'],
        ['1', 'A'],
        [10, 'J'],
        [2, 'B'],
      ],
      [
        [1, 'A', '2'],
        [2, 'B', '4'],
        [3, 'C', '1'],
        [10, 'J', '3'],
      ],
    ],
    [
      'once, in the best quality',
      [
        [1, 'Lost S01E01 FHD'],
        [1, 'Lost 1x01 4K'],
        [2, 'Lost S01E02 Tabula Rasa'],
        [2, 'Lost S01E02'],
      ],
      [
        [1, '', '2'],
        [2, 'Tabula Rasa', '3'],
      ],
    ],
    [
      'twice when one number stands for two',
      [
        [1, 'Pilot'],
        [1, 'The Crash'],
        [2, 'Tabula Rasa'],
      ],
      [
        [1, 'Pilot', '1'],
        [1, 'The Crash', '2'],
        [2, 'Tabula Rasa', '3'],
      ],
    ],
    [
      'by the numbers in their titles',
      [
        [0, 'Lost S01E02'],
        [0, 'Lost S01E01'],
      ],
      [
        [1, '', '2'],
        [2, '', '1'],
      ],
    ],
    [
      'by their places',
      [
        [0, 'Pilot'],
        [0, 'Tabula Rasa'],
        [0, ''],
      ],
      [
        [1, 'Pilot', '1'],
        [2, 'Tabula Rasa', '2'],
        [3, '', '3'],
      ],
    ],
    [
      'with a special',
      [
        [0, 'Special'],
        [1, 'Pilot'],
      ],
      [
        [0, 'Special', '1'],
        [1, 'Pilot', '2'],
      ],
    ],
    [
      'without titles that only repeat the number',
      [
        [1, 'Lost 001'],
        [2, '02 - Lost'],
        [4, '23'],
      ],
      [
        [1, '', '1'],
        [2, '', '2'],
        [4, '23', '3'],
      ],
    ],
    ['without a number', [[undefined, 'Lost in the Woods']], [[1, 'Lost in the Woods', '1']]],
  ],
)('lists episodes %s', (_, rows, shown) => {
  // The series' name is given so that it can be taken off titles such as "Lost 001".
  const { episodesBySeason } = parseXtreamSeriesInfo({
    info: { name: 'Lost' },
    episodes: { 1: rows.map(([number, title], at) => episode(number, title, at)) },
  })!;
  const episodes = episodesBySeason.get(1)!;
  expect(episodes.map(({ episodeNum, title, id }) => [episodeNum, title, id])).toEqual(shown);
});

// S02E01 moves its episode to season 2 as number 1, while "Special" keeps number 4 in season 1.
// The "2x4" in "Room 2x4" belongs to the title and moves nothing.
it.each([
  [
    ['Lost S01E01', 'Lost S01E02', 'Lost S02E01', 'Special'],
    ['1: 1 2 4', '2: 1'],
  ],
  [['Lost 1x01 Pilot', 'Room 2x4', 'A', 'B', 'C'], ['1: 1 2 3 4 5']],
])('files %j, which a provider lists as one season, as %j', (titles, shown) => {
  const { episodesBySeason } = parseXtreamSeriesInfo({
    episodes: { 1: titles.map((title, at) => episode(at + 1, title, at)) },
  })!;
  const seasons = [...episodesBySeason].map(
    ([season, episodes]) => `${season}: ${episodes.map(({ episodeNum }) => episodeNum).join(' ')}`,
  );
  expect(seasons).toEqual(shown);
});

it('files episodes of several seasons that a provider lists as one by the season that each names', () => {
  // The strict comparison gives number 2 to the second row alone, because the first has its season
  // as text. Both land in season 1, and their different numbers keep either from being dropped as
  // a copy.
  const rows = ['1', 1, 2, 3].map((season, at) => ({ ...episode(season === 1 ? 2 : 1, 'Lost', at), season }));
  const { episodesBySeason, areSeasonsNamed } = parseXtreamSeriesInfo({ episodes: { 1: rows } })!;
  const ids = [...episodesBySeason].map(([season, episodes]) => [season, ...episodes.map(({ id }) => id)]);
  expect(ids).toEqual([
    [1, '1', '2'],
    [2, '3'],
    [3, '4'],
  ]);
  expect(areSeasonsNamed).toBe(true);
});

it('takes specials for no season', () => {
  const rows = [episode(1, 'One', 0)];
  const { episodesBySeason } = parseXtreamSeriesInfo({ episodes: { 0: rows, 1: rows, 2: rows } })!;
  // The map keeps season 0 and so has three entries, but the count of seasons is two.
  expect([episodesBySeason.size, countSeasons(episodesBySeason.keys())]).toEqual([3, 2]);
});
