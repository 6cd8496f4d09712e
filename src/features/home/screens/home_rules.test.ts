import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import type { CardItem, UpcomingEpisode } from '#features/library';
import type { BackendTitle } from '#features/metadata';
import {
  continueWatchingEntries,
  nextEpisodeLabel,
  remainingTimeLabel,
  titleOfTile,
} from './continue_watching/continue_watching_tiles.ts';
import { interleaveActorFilms, reasonLines } from './recommendation_rules.ts';

/** The last word of the key, followed by the arguments. */
const t = ((key: string, values: object = {}) =>
  [key.split('.').at(-1), ...Object.values(values)].join(' ')) as TFunction;

it('makes the commonest reason the headline, the first on a tie', () => {
  const because = (code: string, more = {}) => ({
    reason: { code, genre: null, decade: null, actor: null, ...more },
  });
  const items = [
    because('decade', { decade: '1990' }),
    because('popular'),
    because('decade', { decade: '1990' }),
    because('favorite_actor'),
    because('popular'),
    because('genre_decade', { genre: 'Odd' }),
    because('decade', { decade: '2000' }),
  ];
  expect(reasonLines(t, items)).toEqual({
    headline: 'decade 90',
    lines: [null, 'popular', null, null, 'popular', 'genre Odd', 'decade 2000'],
  });
});

it("takes the actors' films in turn, each once", () => {
  const rail = (actorName: string, ids: number[]) => ({
    actorName,
    items: ids.map((tmdbId) => ({ tmdbId, kind: 'movie', actorName: null }) as BackendTitle),
  });
  const shown = (...rails: ReturnType<typeof rail>[]) =>
    interleaveActorFilms(rails).map(({ tmdbId, actorName }) => `${tmdbId} ${actorName}`);
  expect(shown(rail('Ann', [1, 2, 3]), rail('Bo', [1, 4]))).toEqual(['1 Ann', '4 Bo', '2 Ann', '3 Ann']);
  expect(shown(rail('Ann, Bo', [1]))).toEqual(['1 null']);
  expect(shown(rail('Ann', [...Array(20).keys()]))).toHaveLength(15);
  const [, second] = rail('Ann', [1, 2]).items;
  expect(interleaveActorFilms([rail('Ann', [1, 2])], [second!]).map(({ tmdbId }) => tmdbId)).toEqual([1]);
});

it('sorts both kinds of tile by date', () => {
  const begun = { title: 'Begun', mediaType: 'episode', updatedAt: 2 } as CardItem;
  const upcoming = (title: string, updatedAt: number): UpcomingEpisode => ({
    eventId: title,
    title,
    updatedAt,
  });
  const tiles = continueWatchingEntries([begun], [upcoming('Old', 1), upcoming('New', 3)]);
  expect(tiles.map((tile) => titleOfTile(tile).title)).toEqual(['New', 'Begun', 'Old']);
});

it.each([
  [59.5, 'left hours 1 1'],
  [-3, 'left minutes 0 0'],
])('words %d minutes left', (minutes, label) => {
  expect(remainingTimeLabel(t, { positionMs: 0, durationMs: minutes * 60_000 })).toBe(label);
});

it.each([
  [0, 'caughtUp'],
  [1, 'newEpisodeIn 1'],
  [11, 'inWeeks 2'],
  [31, 'newEpisodeOn Apr 29'],
])('counts %i calendar days to the next episode', (days, label) => {
  // The day on which Europe's clocks go forward.
  const now = new Date(2026, 2, 29, 23, 30).getTime();
  const estimatedIptvDate = new Date(2026, 2, 29 + days).getTime();
  expect(nextEpisodeLabel({ t, language: 'en' }, { estimatedIptvDate }, now)).toBe(label);
});
