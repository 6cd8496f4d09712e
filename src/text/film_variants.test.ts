import { expect, it } from 'vitest';
import { pickBestTitleMatch } from './best_title_match.ts';
import { detailDurationSeconds, durationsAgree, parseDurationText } from './durations.ts';
import { expandMovieVariants, pickBestMovieVariant } from './film_variants.ts';

const named = (...names: string[]) =>
  names.map((rawName, streamId) => ({
    rawName,
    title: rawName,
    tmdbId: null,
    streamId,
    containerExtension: null,
  }));

it.each([
  // Two years are two films, unless the wanted title names one of them.
  ['Dune', ['|FR| Dune (2019)', 'Dune (2022)'], null],
  ['Dune', ['|EN| Dune (2020)', '|FR| Dune (2021)'], '|FR| Dune (2021)'],
  ['Dune (2020)', ['|EN| Dune (2020)', '|FR| Dune (2022)'], '|EN| Dune (2020)'],
  ['Dune', ['|FR| Dune 2', 'Dune', 'Dune'], 'Dune'],
  ['!', ['!'], null],
])('picks the best match of "%s" among %j: %s', (title, names, best) => {
  expect(pickBestTitleMatch(named(...names), { title, tmdbId: 1 }, 'fr')?.rawName ?? null).toBe(best);
});

it('never picks another TMDB id', () => {
  const candidates = named('Dune').map((candidate) => ({ ...candidate, tmdbId: 2 }));
  expect(pickBestTitleMatch(candidates, { title: 'Dune', tmdbId: 1 }, 'fr')).toBe(null);
  expect(pickBestTitleMatch(candidates, { title: 'Dune', tmdbId: null }, 'fr')).toBe(candidates[0]);
});

it('picks a version in the language of the viewer', () => {
  const film = {
    streamId: 1,
    name: 'Dune',
    rawName: '|EN| Dune 4K',
    tmdbId: 7,
    rawNames: ['|EN| Dune 4K', '|FR| Dune', 'Dune BKP'],
    resolutions: [
      { streamId: 1, isBackup: false, containerExtension: 'mkv' },
      { streamId: 2, isBackup: false, containerExtension: 'mp4' },
      { streamId: 3, isBackup: true, containerExtension: 'avi' },
    ],
  };
  const variants = expandMovieVariants([film, { ...film, rawNames: [] }]);
  expect(variants.map((variant) => [variant.streamId, variant.rawName, variant.containerExtension])).toEqual([
    [1, '|EN| Dune 4K', 'mkv'],
    [2, '|FR| Dune', 'mp4'],
    [1, '|EN| Dune 4K', null],
  ]);
  const wanted = { title: 'Arrakis', tmdbId: 7 };
  expect(pickBestMovieVariant(variants, new Set(['dune']), wanted, 'fr')?.streamId).toBe(2);
  expect(pickBestMovieVariant([], new Set(), wanted, 'fr')).toBe(null);
  // Films of several names under one id: only those of one year can be the same.
  const mixed = new Set(['dune', 'alien']);
  expect(pickBestMovieVariant(named('Dune (1984)', '|FR| Alien (1979)'), mixed, wanted, 'fr')).toBe(null);
  expect(pickBestMovieVariant(named('Dune', '|FR| Duna'), mixed, wanted, 'fr')?.rawName).toBe('|FR| Duna');
});

it.each([
  [7_200_000, 7000, true],
  [3_600_000, 3400, false],
  [0, 100, null],
  [7_200_000, null, null],
])('compares %d ms with %d s: %s', (expected, candidate, agree) => {
  expect(durationsAgree(expected, candidate)).toBe(agree);
});

it.each([
  ['1:30:00', 5400],
  ['95', 5700],
  [' 01 : 35.4 ', 95],
  ['1:xx', null],
  ['95 min', null],
  ['', null],
])('reads the duration "%s": %s', (text, seconds) => expect(parseDurationText(text)).toBe(seconds));

it('prefers a duration in seconds', () => {
  expect(detailDurationSeconds({ durationSecs: 60, duration: '95' })).toBe(60);
  expect(detailDurationSeconds({ durationSecs: 0, duration: '95' })).toBe(5700);
});
